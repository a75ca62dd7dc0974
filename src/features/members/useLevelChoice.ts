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
 * A choice of member levels, for `LevelRow`. `first` returns options above the levels, of which an unknown `id` selects the top one.
 * Without `first`, an unknown `id` stays until the user chooses a level.
 */
export function useLevelChoice(
  id: Ref<Id>,
  load: () => Promise<Answer<Level[]>>,
  first?: (others: readonly Level[]) => Level[],
) {
  const { value, status, read } = useReading(load)
  /** Empty until the levels have loaded. */
  const levels = computed(() => (value.value ? [...(first?.(value.value) ?? []), ...value.value] : []))
  const chosen = computed({
    get() {
      const position = levels.value.findIndex(({ level_id }) => sameId(level_id, id.value))
      return position < 0 && (first || !Number(id.value)) ? 0 : position
    },
    set: position => void (id.value = levels.value[position]!.level_id),
  })
  return {
    levels,
    /** The position of the chosen level, -1 if it isn't listed. */
    chosen,
    status,
    read,
    /** The id to save, unchanged until the levels have loaded. */
    toSave: (): Id => levels.value[chosen.value]?.level_id ?? id.value,
  }
}
export type LevelChoice = ReturnType<typeof useLevelChoice>
