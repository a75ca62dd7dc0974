/*
 * Backs the list of promotions, which loads page by page and is filtered by name and state. Each
 * successful load also records the priorities in use, which `add` hands to the editor so that it
 * can propose a free one. Editing, changing the state and removing go through
 * `useCampaignActions`, which gets the list's reload.
 */
import { changeActiveState, getActive, type ActivityRecord } from '@/api/marketing'
import { mapped } from '@/api/operation'
import { nav, onPageShow } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { checkOperatePermission } from '@/session/permission'
import { useCampaignActions } from '@/shared/campaign/useCampaignActions'
import { usePagedList } from '@/shared/page/usePagedList'

const editor = 'managementItem_12/salesPromotionAdd/salesPromotionAdd'

/** The operator's sales promotions, by state and name. */
export function usePromotions() {
  /** The priorities that are in use. */
  let taken: readonly number[] = []
  const list = usePagedList<ActivityRecord, { keywords: string; state: number }>({
    ask: (keywords, state) => ({ keywords, state }),
    async load(page, asked) {
      const answer = await getActive({ ...asked, page, active_agent_id: agent.agent_info.agent_id })
      // A failed load keeps the priorities from the last successful one.
      if (answer.ok) taken = answer.value.first
      // The list receives only the rows, as the answer also carries the priorities.
      return mapped(answer, ({ rows }) => rows)
    },
    endsOn: 20,
    idOf: promotion => promotion.active_id,
  })
  // A new promotion stands among all of them.
  onPageShow(() => void (list.tab.value = 0))

  const actions = useCampaignActions<ActivityRecord>({
    nameOf: promotion => promotion.active_title,
    stateOf: promotion => promotion.active_state,
    edit: ({ active_id }) => nav.open(editor, { disabled: 1, active_id }),
    change: ({ active_id }, status) => changeActiveState({ active_id, status }),
    rights: { edit: 'activityEdit', change: 'activityEdit', remove: 'activityDelete' },
    reload: () => list.reload({ changed: true }),
  })
  return {
    ...list,
    ...actions,
    mayAdd: checkOperatePermission('activityAdd'),
    // `taken` is read at the moment of the call, so the editor gets the latest priorities, or none
    // before the first load.
    add: () => nav.open(editor, { disabled: 0, has_priority: taken }),
  }
}
