import { goodsPushList, goodsPushUpdateStatus, type ProductPushRecord } from '@/api/advertising'
import type { TextKey } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { checkOperatePermission } from '@/session/permission'
import { campaignStates, stateName } from '@/shared/campaign/states'
import { useCampaignActions } from '@/shared/campaign/useCampaignActions'
import { usePagedList } from '@/shared/page/usePagedList'
import { mayPush } from './mayPush'

/** The titles of the tabs. A tab's index is the state that it requests; 0 requests all. */
export const tabs: readonly TextKey[] = ['common.all', ...Object.values(campaignStates).map(state => stateName(state)!)]

/** Pushes advertise a drink on the screens of drink machines. */
export function usePushes() {
  const { rows, scroll, tab, reload } = usePagedList<ProductPushRecord, number>({
    ask: (_, state) => state,
    load: (page, state) => goodsPushList({ state, page }),
    endsOn: 10,
    idOf: push => push.picture_id,
    firstTab: campaignStates.notStarted,
  })
  onPageShow(() => void reload())

  const edit = (push?: ProductPushRecord) =>
    nav.open('managementItem_11/productPush/productPushDetail', { picture_id: push?.picture_id })
  const actions = useCampaignActions<ProductPushRecord>({
    idOf: row => row.picture_id,
    nameOf: push => push.picture_title,
    stateOf: push => push.picture_state,
    edit,
    change: ({ picture_id }, status) => goodsPushUpdateStatus({ picture_id, status }),
    rights: { edit: mayPush, change: mayPush, remove: mayPush },
    reload: () => reload({ changed: true }),
  })
  return { rows, scroll, tab, ...actions, mayAdd: checkOperatePermission(mayPush), add: () => edit() }
}
