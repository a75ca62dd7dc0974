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
/** A question to the server that can still be given up. */
export interface RequestTask {
  abort(): void
}

const storedRuleIds = stored<number | number[]>('rule_ids')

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

/** What the whole app shares beside the session. Pages read it and change it through its operations. */
export const store = reactive({
  account_level: 1,
  /** The granted menu ids as the server gave them: 0 for an account with every right, else a list. */
  rule_ids: storedRuleIds.read() ?? ([] as number | number[]),
  rule: [] as Rule[],
  management: [] as ManagementModule[],
  nowManagement: '',
  /** Whole percent of the app package that has arrived; '' while nothing is being downloaded. */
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

  /** "agent" for the main account, which may do everything; else the keys of the granted areas and pages. */
  get ruleArr(): 'agent' | string[] {
    const ids = store.rule_ids
    if (store.account_level <= 1 && ids === 0) return 'agent'
    if (!Array.isArray(ids)) return []
    const granted = (rule: RuleNode) => ids.includes(rule.rule_id)
    return store.rule
      .filter(granted)
      .flatMap(rule => [rule.rule_key, ...rule.children.filter(granted).map(child => child.rule_key)])
  },
  /** Shortcuts for home: the preferred ones first, filled up to nine and to whole rows of three. */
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
  /** What the user may do on the page that `nowManagement` names. */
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

  /** Remembers a request until it has ended; the returned function forgets it. */
  saveRequest(task: RequestTask): () => void {
    requestTask.add(task)
    return () => requestTask.delete(task)
  },
  /** Aborts every pending question of the app; changes are no questions, so they go through. */
  cancelRequest() {
    const pending = [...requestTask]
    requestTask.clear()
    pending.forEach(task => task.abort())
  },
})
