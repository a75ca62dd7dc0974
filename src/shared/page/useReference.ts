import { computed, shallowRef, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { hasId } from './rowIds'

type Id = number | string
const none = 0

/** What a record belongs to: one row of a list that is loaded on demand, or none. */
export function useReference<Row>({
  id,
  load,
  idOf,
  titleOf,
  prompt,
}: {
  id: Ref<Id>
  load: () => Promise<Answer<Row[]>>
  idOf: (row: Row) => Id
  titleOf: (row: Row) => string
  prompt: () => string
}) {
  /** Shows while nothing is chosen. */
  const rows = shallowRef<Row[]>()
  /** The rows to choose from. */
  let isWhole = false
  let asking = false

  /** False if a row came without its id: it may be the chosen one. */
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
  /** Loads the list once. */
  const index = computed(() => 1 + (rows.value ?? []).findIndex(row => sameId(idOf(row), id.value)))
  function choose(position: number) {
    if (rows.value) id.value = position ? idOf(rows.value[position - 1]!) : none
  }
  /** The position of the choice among the titles. */
  const toSave = () => (isWhole && rows.value?.length && !index.value ? none : id.value)

  return { titles, index, choose, toSave, read }
}
export type Reference = Pick<ReturnType<typeof useReference>, 'titles' | 'index' | 'choose' | 'read'>
