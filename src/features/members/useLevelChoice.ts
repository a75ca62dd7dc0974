import { computed, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'

interface Level {
  level_id: Id
  level_name: string
}

/**
 * A member level that is chosen by its `id`; of those that there are, one always is. `first` gives what stands before the others.
 * `LevelRow` is the row to it.
 */
export function useLevelChoice(
  id: Ref<Id>,
  load: () => Promise<Answer<Level[]>>,
  first = (_others: readonly Level[]): Level[] => [],
) {
  const { value, face, read } = useReading(load)
  /** None until they were read. */
  const levels = computed(() => (value.value ? [...first(value.value), ...value.value] : []))
  const chosen = computed({
    get: () =>
      Math.max(
        0,
        levels.value.findIndex(({ level_id }) => sameId(level_id, id.value)),
      ),
    set: position => void (id.value = levels.value[position]!.level_id),
  })
  return {
    levels,
    /** The position of the chosen one. */
    chosen,
    face,
    read,
    /** Until the levels were read nobody knows whether the present one is gone: it goes back as it came. */
    toSave: (): Id => levels.value[chosen.value]?.level_id ?? id.value,
  }
}
export type LevelChoice = ReturnType<typeof useLevelChoice>
