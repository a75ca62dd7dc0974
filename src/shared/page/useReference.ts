import { computed, shallowRef, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { hasId } from './rowIds'

type Id = number | string
const none = 0

/** Lets the user choose what a record belongs to, such as a category. `prompt` shows if nothing is chosen. */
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
  const rows = shallowRef<Row[]>()
  /** False if a row came without its id: that row may be the chosen one. */
  let isWhole = false
  let asking = false

  /** Loads the rows once. */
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
  /** The position of the chosen row in `titles`; 0 if there is none. */
  const index = computed(() => 1 + (rows.value ?? []).findIndex(row => sameId(idOf(row), id.value)))
  function choose(position: number) {
    if (rows.value) id.value = position ? idOf(rows.value[position - 1]!) : none
  }
  /** The id to save: `none` if the chosen row no longer exists. An empty list doesn't prove that: it may be a refusal. */
  const toSave = () => (isWhole && rows.value?.length && !index.value ? none : id.value)

  return { titles, index, choose, toSave, read }
}
export type Reference = Pick<ReturnType<typeof useReference>, 'titles' | 'index' | 'choose' | 'read'>
