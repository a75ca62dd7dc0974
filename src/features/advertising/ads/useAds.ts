/*
 * Loads all ads of one kind and narrows them by state, style and search text. Both rows of tabs
 * live in the single number `list.tab`: `stateTab` and `styleTab` split and rebuild it, and
 * `inTab` decodes it for each ad. Loading also records the priorities in use, which `edit` hands
 * to the editor of a new ad.
 */
import { computed } from 'vue'
import { changeAdvertisingState, getAdvertisingList, type AdvertRecord } from '@/api/advertising'
import { mapped } from '@/api/operation'
import { sameId } from '@/domain/records'
import { matchesSearch } from '@/domain/search'
import { nav, onPageShow } from '@/navigation/pageStack'
import { checkOperatePermission } from '@/session/permission'
import { stateTabs } from '@/shared/campaign/states'
import { useCampaignActions } from '@/shared/campaign/useCampaignActions'
import { useWholeList } from '@/shared/page/useWholeList'
import { styles } from './adForm'
import { useAdKind } from './adKind'

/** The second row of tabs. */
export const styleTabs = [
  { name: 'common.all', style: 0 },
  { name: 'common.image', style: styles.pictures },
  { name: 'pages.advertisement.video', style: styles.videos },
] as const

export function useAds() {
  const kind = useAdKind()
  const { type, editor, rights } = kind
  /** The priorities in use. */
  let taken: readonly number[] = []
  const list = useWholeList<AdvertRecord>({
    async load() {
      const answer = await getAdvertisingList({ advert_type: type })
      // A `state` of 0 clears the priorities, while any other failure keeps those of the last
      // successful load.
      if (answer.ok) taken = answer.value.first ?? []
      else if (answer.state === 0) taken = []
      return mapped(answer, ({ rows }) => rows)
    },
    idOf: ad => ad.advert_id,
    matches: (ad, text) => matchesSearch(ad.advert_title, text),
    inTab(ad, tab) {
      // With three styles, tab 5 means state tab 1 (5 / 3, rounded down) and style tab 2 (the
      // remainder). A state or style of 0 lets every ad through.
      const { state } = stateTabs[Math.floor(tab / styleTabs.length)]!
      const { style } = styleTabs[tab % styleTabs.length]!
      return (!state || sameId(ad.advert_state, state)) && (!style || sameId(ad.advert_style, style))
    },
  })
  onPageShow(() => void list.reload())

  // `list.tab` combines both rows of tabs.
  const stateTab = computed({
    get: () => Math.floor(list.tab.value / styleTabs.length),
    // Keeps the other row as it is: state tab 2 with style tab 1 gives 2 * 3 + 1 = 7.
    set: tab => void (list.tab.value = tab * styleTabs.length + styleTab.value),
  })
  const styleTab = computed({
    get: () => list.tab.value % styleTabs.length,
    set: tab => void (list.tab.value = stateTab.value * styleTabs.length + tab),
  })
  const search = computed(() => ({
    ...list.search.value,
    /** A search covers all ads, so it resets the tabs. Setting `tab` also applies the search text. */
    onSearch(text: string) {
      // An emptied search leaves the tabs alone, so the text has to be applied explicitly.
      if (text) list.tab.value = 0
      else list.search.value.onSearch()
    },
  }))

  // Reads `taken` at the time of the tap, so a new ad gets the priorities of the latest load.
  const edit = (ad?: AdvertRecord) => nav.open(editor, ad ? { advert_id: ad.advert_id } : { has_priority: taken })
  const actions = useCampaignActions<AdvertRecord>({
    idOf: row => row.advert_id,
    nameOf: ad => ad.advert_title,
    stateOf: ad => ad.advert_state,
    edit,
    change: ({ advert_id }, status) => changeAdvertisingState({ advert_id, status }),
    rights,
    reload: () => list.reload({ changed: true }),
  })
  return {
    kind,
    rows: list.rows,
    scroll: list.scroll,
    stateTab,
    styleTab,
    search,
    ...actions,
    mayAdd: checkOperatePermission(rights.add),
    /** A new ad begins with a free priority, so those in use must be known. */
    canAdd: list.isRead,
    add: () => edit(),
  }
}
