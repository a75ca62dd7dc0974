import { computed, type Ref } from 'vue'
import { getVipCardList } from '@/api/members'
import { orNone } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'

/** The member level that a recharge brings; `id` 0 is none yet. Of the levels that there are, one is always chosen. */
export function useGiftLevel(id: Ref<Id>) {
  const { value: levels, face, read } = useReading(() => orNone(getVipCardList({ state: 1 }), []))
  void read()

  const index = computed(() => (levels.value ?? []).findIndex(({ level_id }) => sameId(level_id, id.value)))
  return {
    names: computed(() => (levels.value ?? []).map(({ level_name }) => level_name)),
    /** The position of the chosen one. */
    chosen: computed({
      get: () => Math.max(0, index.value),
      set: position => void (id.value = levels.value![position]!.level_id),
    }),
    face,
    read,
    /** While the levels could not be read, the present one goes back as it came. */
    toSave: () => (index.value < 0 && levels.value?.[0]?.level_id) || id.value,
  }
}
