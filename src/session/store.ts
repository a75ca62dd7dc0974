import { reactive } from 'vue'
import { stored } from '@/platform/storage'

interface RuleNode {
  rule_id: number
  rule_key: string
}
export interface RuleAction extends RuleNode {
  rule_action: string
  rule_action_us: string
}
/** The server's tree of rights: areas, their pages, and the operations of each page. */
export interface Rule extends RuleNode {
  children: (RuleNode & { children: RuleAction[] })[]
}
export interface ManagementEntry {
  key: string
  isShow: boolean
  image: string
  title: string
  url: string
}
export interface ManagementModule {
  key: string
  managementList: ManagementEntry[]
}
/** A request that can be aborted. */
export interface RequestTask {
  abort(): void
}

const storedRuleIds = stored<number | number[]>('rule_ids')

/** The keys of the shortcuts that `indexManagement` puts first. */
const preferred = [
  'revenueStatistics',
  'machineList',
  'adManagementPlane',
  'coupon',
  'promotions',
  'vipCard',
  'machineRack',
  'rechargeScheme',
  'personalCenter',
]
const blank: ManagementEntry = { key: '', isShow: true, image: '', title: '', url: '' }

const requestTask = new Set<RequestTask>()

/** Shared state besides `agent`. Change it only through its methods. */
export const store = reactive({
  account_level: 1,
  /** The ids of the granted menu nodes. 0 means all for the main account, none for others. */
  rule_ids: storedRuleIds.read() ?? ([] as number | number[]),
  /** Only tests fill this and `management`. The app uses `menuTable` instead. */
  rule: [] as Rule[],
  management: [] as ManagementModule[],
  /** The key of the page that the user last opened from the management page. */
  nowManagement: '',
  /** How much of the app package has been downloaded, in percent. '' without a download. */
  downProgress: '' as number | '',

  setAccountLevel(level: number) {
    store.account_level = level
  },
  pushRuleIds(ids: number | number[]) {
    storedRuleIds.write(ids)
    store.rule_ids = ids
  },
  pushRule(rule: Rule[]) {
    store.rule = rule
  },
  setManagement(management: ManagementModule[]) {
    store.management = management
  },
  setNowManagement(key: string) {
    store.nowManagement = key
  },
  setDownProgress(percent: number | '') {
    store.downProgress = percent
  },

  /** The keys of the granted areas and pages, or "agent" for a main account with all rights. */
  get ruleArr(): 'agent' | string[] {
    const ids = store.rule_ids
    if (store.account_level <= 1 && ids === 0) return 'agent'
    if (!Array.isArray(ids)) return []
    const granted = (rule: RuleNode) => ids.includes(rule.rule_id)
    return store.rule
      .filter(granted)
      .flatMap(rule => [rule.rule_key, ...rule.children.filter(granted).map(child => child.rule_key)])
  },
  /**
   * Shortcuts from `management`. An account with all rights gets the `preferred` ones. Others get up to nine, the `preferred` ones
   * first, and blank ones that fill the last row of three.
   */
  get indexManagement(): ManagementEntry[] {
    const rules = store.ruleArr
    const isPreferred = (entry: ManagementEntry) => preferred.includes(entry.key)
    if (rules === 'agent') return store.management.flatMap(group => group.managementList).filter(isPreferred)
    const granted = store.management
      .filter(group => rules.includes(group.key))
      .flatMap(group => group.managementList)
      .filter(entry => rules.includes(entry.key))
    const first = granted.filter(isPreferred)
    const shown = [...first, ...granted.filter(entry => !isPreferred(entry)).slice(0, Math.max(0, 9 - first.length))]
    return [...shown, ...Array.from({ length: (3 - (shown.length % 3)) % 3 }, () => ({ ...blank }))]
  },
  /** The operations that the user may perform on the page `nowManagement`. */
  get nowManagementRule(): { key: string; title: string; enTitle: string }[] {
    const rules = store.ruleArr
    const ids = store.rule_ids
    if (rules !== 'agent' && !rules.includes(store.nowManagement)) return []
    return store.rule
      .flatMap(rule => rule.children)
      .filter(child => child.rule_key === store.nowManagement)
      .flatMap(child => child.children)
      .filter(action => rules === 'agent' || (Array.isArray(ids) && ids.includes(action.rule_id)))
      .map(action => ({ key: action.rule_key, title: action.rule_action, enTitle: action.rule_action_us }))
  },

  /** Registers a read, so that `cancelRequest` can abort it. Call the returned function once the read has ended. */
  saveRequest(task: RequestTask): () => void {
    requestTask.add(task)
    return () => requestTask.delete(task)
  },
  /** Aborts all registered reads. Changes are never registered. */
  cancelRequest() {
    const pending = [...requestTask]
    requestTask.clear()
    pending.forEach(task => task.abort())
  },
})
