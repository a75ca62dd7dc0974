import { computed, shallowRef, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { hasId } from './rowIds'

type Id = number | string
const none = 0

/** What a record belongs to: one row of a list that is still to be read, or none. */
export function useReference<Row>({
  id,
  load,
  idOf,
  titleOf,
  prompt,
}: {
  /** The chosen one. */
  id: Ref<Id>
  load: () => Promise<Answer<Row[]>>
  idOf: (row: Row) => Id
  titleOf: (row: Row) => string
  /** Stands for no choice. */
  prompt: () => string
}) {
  /** Those that can be chosen. */
  const rows = shallowRef<Row[]>()
  /** A row without its id may be the record's own choice. */
  let isWhole = false
  let asking = false

  /** Reads the list, unless it has come or is on its way. */
  async function read() {
    if (rows.value || asking) return
    asking = true
    const answer = await load()
    asking = false
    if (!answer.ok) return
    rows.value = answer.value.filter(row => hasId(row, idOf))
    isWhole = rows.value.length === answer.value.length
  }
  const titles = computed(() => [prompt(), ...(rows.value ?? []).map(titleOf)])
  /** The current position among the titles. */
  const index = computed(() => 1 + (rows.value ?? []).findIndex(row => sameId(idOf(row), id.value)))
  function choose(position: number) {
    if (rows.value) id.value = position ? idOf(rows.value[position - 1]!) : none
  }
  /** Only a whole list that has others says that the record's own choice is gone: else it goes back as it came. */
  const toSave = () => (isWhole && rows.value?.length && !index.value ? none : id.value)

  return { titles, index, choose, toSave, read }
}
export type Reference = Pick<ReturnType<typeof useReference>, 'titles' | 'index' | 'choose' | 'read'>
