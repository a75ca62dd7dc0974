import { computed, shallowRef } from 'vue'
import { changeActiveState, getActive, type ActivityRecord } from '@/api/marketing'
import { mapped } from '@/api/operation'
import type { Id } from '@/api/records'
import { agent } from '@/session/agent'
import { checkOperatePermission } from '@/session/permission'
import { useCampaignActions } from '@/shared/campaign/useCampaignActions'
import { usePagedList } from '@/shared/page/usePagedList'

/** The operator's promotions or gifts, for `ActivityList`. */
export function useActivities({
  type,
  edit,
}: {
  /** 1 promotions, 2 gifts for new users, 3 gifts after a purchase. */
  type: 1 | 2 | 3
  /** Opens the editor. A new activity has no id. `taken`: the priorities in use. */
  edit: (active_id: Id | undefined, taken: readonly number[]) => unknown
}) {
  /** Undefined until loaded. */
  const taken = shallowRef<readonly number[]>()
  const list = usePagedList<ActivityRecord, { keywords: string; state: number }>({
    ask: (keywords, state) => ({ keywords, state }),
    async load(page, asked) {
      const answer = await getActive({ ...asked, type, page, active_agent_id: agent.agent_info.agent_id })
      if (answer.ok) taken.value = answer.value.first
      else if (answer.state === 0) taken.value ??= []
      return mapped(answer, ({ rows }) => rows)
    },
    endsOn: 20,
    idOf: activity => activity.active_id,
  })
  const open = (active_id?: Id) => edit(active_id, taken.value ?? [])
  const actions = useCampaignActions<ActivityRecord>({
    idOf: row => row.active_id,
    nameOf: activity => activity.active_title,
    stateOf: activity => activity.active_state,
    edit: ({ active_id }) => open(active_id),
    change: ({ active_id }, status) => changeActiveState({ active_id, status }),
    rights: { edit: 'activityEdit', change: 'activityEdit', remove: 'activityDelete' },
    reload: () => list.reload({ changed: true }),
  })
  return {
    ...list,
    ...actions,
    mayAdd: checkOperatePermission('activityAdd'),
    /** Whether `taken` has loaded. Before that, a new promotion might get a taken priority. */
    hasPriorities: computed(() => Boolean(taken.value)),
    add: () => open(),
  }
}
export type Activities = ReturnType<typeof useActivities>
