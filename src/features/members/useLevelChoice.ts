import { computed, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'

interface Level {
  level_id: Id
  level_name: string
}

/** A choice of member levels, for `LevelRow`. An unknown `id` selects the top option. `first` returns options above the levels. */
export function useLevelChoice(
  id: Ref<Id>,
  load: () => Promise<Answer<Level[]>>,
  first = (_others: readonly Level[]): Level[] => [],
) {
  const { value, status, read } = useReading(load)
  /** Empty until the levels have loaded. */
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
    /** The position of the chosen level. */
    chosen,
    status,
    read,
    /** The id to save, unchanged until the levels have loaded. */
    toSave: (): Id => levels.value[chosen.value]?.level_id ?? id.value,
  }
}
export type LevelChoice = ReturnType<typeof useLevelChoice>
