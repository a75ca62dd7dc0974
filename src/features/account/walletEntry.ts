import { developmentMode } from '@/deployment'
import type { AgentProfile } from '@/api/account'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import type { PageAddress } from '@/navigation/pages'
import type { PageQuery } from '@/navigation/query'

/** How far the operator is registered with payment providers, as his records tell. */
export interface Standing {
  /** The region's code in his profile; '' while he has none. */
  payType: string
  /** His data with a regional channel: 0 nothing is in force, above 0 it was entered, -1 not known. */
  entry: number
  /** The aggregated payment: above 0 he is registered. */
  aggregated: number
  /** The aggregated-payment provider has data of his. */
  hasApplied: boolean
  /** The provider has given his application a number, and says this of its review. */
  hasNumber: boolean
  review: string
  /** The second provider: 1 he uses it, 0 he doesn't. `state` 2: he is registered there. */
  second: { agent_is_new: number; state: number }
}

/** What holds before any record has come. */
export const unread: Standing = {
  payType: '',
  entry: -1,
  aggregated: 0,
  hasApplied: false,
  hasNumber: false,
  review: 'INIT',
  second: { agent_is_new: 0, state: -1 },
}

/** A status may come as a text; who has none stands where he would with 0. */
const statusOf = (status: Id | null | undefined): number => Number(status ?? 0)
/** What the profile tells. Each deployment's server knows something else of the review. */
export const standingOf = (profile: AgentProfile, mode: number = developmentMode): Partial<Standing> => ({
  payType: profile.pay_type ?? '',
  entry: statusOf(profile.agent_entry_status),
  aggregated: statusOf(profile.agent_adapay_status),
  ...(mode === 1 && { review: profile.heli_status || 'NONE' }),
  ...(mode === 2 && { hasNumber: Boolean(profile.agent_order_no) }),
})

const regional = ['sh', 'tw', 'mo', 'tl']

/** Who uses the second provider: what others say of him decides nothing. */
export const isOfSecond = ({ second }: Standing): boolean => second.agent_is_new === 1
/** Who is registered for the aggregated payment; a region has its own. */
export const isAggregated = ({ aggregated, payType }: Pick<Standing, 'aggregated' | 'payType'>): boolean =>
  aggregated > 0 && !regional.includes(payType)

/**
 * Where the wallet entry leads: to the wallet, or to the page on which the operator's registration goes on; undefined where
 * nothing is offered.
 */
export function walletEntry(standing: Standing): { page: PageAddress; query?: PageQuery } | undefined {
  const { payType: pay_type, entry, aggregated, hasApplied, hasNumber, review, second } = standing
  const isRegional = regional.includes(pay_type)
  const wallet = { page: 'profile/myWallet/myWallet', query: { pay_type } } as const

  if (isOfSecond(standing)) return sameId(second.state, 2) ? wallet : { page: 'profile/dataFillIn/huifuData' }
  if (second.agent_is_new !== 0) return undefined
  if (isAggregated(standing)) return wallet
  if (aggregated === 0 && hasApplied && ['cn', ''].includes(pay_type)) return { page: 'profile/dataFillIn/lusvekData' }
  if (entry === 0 && hasNumber && aggregated === 0 && !hasApplied && isRegional)
    return { page: 'profile/updateSuccess/updateSuccess', query: { pay_type, state: review } }
  if (entry > 0 && isRegional) return { page: 'profile/dataFillIn/checkData', query: { isSubmit: -1, pay_type } }
  if (aggregated === 0 || entry === 0) return { page: 'profile/areaSelect/areaSelect' }
  return undefined
}
