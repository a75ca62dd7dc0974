import { developmentMode } from '@/deployment'
import type { AgentProfile } from '@/api/account'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import type { PageAddress } from '@/navigation/pages'
import type { PageQuery } from '@/navigation/query'

/** How far the operator has registered with the payment aggregator, a regional channel or the second payment provider. */
export interface RegistrationStatus {
  /** The payment region in his profile, or ''. */
  payType: string
  /** Above 0 if he is registered with a regional channel, 0 if not yet, -1 if unknown. */
  entry: number
  /** Above 0 if he is registered with the payment aggregator. */
  aggregated: number
  /** He has begun to register with the payment aggregator. */
  hasApplied: boolean
  /** His application for a regional channel has a number. Known only in `developmentMode` 2. */
  hasNumber: boolean
  /** The review of that application, such as "INIT" (running), "OVERRULE" (refused) or "NONE". Only in `developmentMode` 1. */
  review: string
  /** `agent_is_new` 1: he uses the second provider. `state` there: -1 none, 0 in review, 1 refused, 2 registered. */
  second: { agent_is_new: number; state: number }
}

/** The status before any record has loaded. */
export const unknownStatus: RegistrationStatus = {
  payType: '',
  entry: -1,
  aggregated: 0,
  hasApplied: false,
  hasNumber: false,
  review: 'INIT',
  second: { agent_is_new: 0, state: -1 },
}

/** A status may arrive as a text. A missing one counts as 0. */
const statusOf = (status: Id | null | undefined): number => Number(status ?? 0)
export const registrationStatusOf = (
  profile: AgentProfile,
  mode: number = developmentMode,
): Partial<RegistrationStatus> => ({
  payType: profile.pay_type ?? '',
  entry: statusOf(profile.agent_entry_status),
  aggregated: statusOf(profile.agent_adapay_status),
  ...(mode === 1 && { review: profile.heli_status || 'NONE' }),
  ...(mode === 2 && { hasNumber: Boolean(profile.agent_order_no) }),
})

const regional = ['sh', 'tw', 'mo', 'tl']

/** If true, the operator's records with other providers don't count. */
export const usesSecondProvider = ({ second }: RegistrationStatus): boolean => second.agent_is_new === 1
/** Whether payments go through the payment aggregator. Never in regions with their own channel. */
export const isAggregated = ({ aggregated, payType }: Pick<RegistrationStatus, 'aggregated' | 'payType'>): boolean =>
  aggregated > 0 && !regional.includes(payType)

/** The page that "My wallet" opens: the wallet, or a step of the registration. Undefined if the records don't tell. */
export function walletEntry(standing: RegistrationStatus): { page: PageAddress; query?: PageQuery } | undefined {
  const { payType: pay_type, entry, aggregated, hasApplied, hasNumber, review, second } = standing
  const isRegional = regional.includes(pay_type)
  const wallet = { page: 'profile/myWallet/myWallet', query: { pay_type } } as const

  if (usesSecondProvider(standing)) return sameId(second.state, 2) ? wallet : { page: 'profile/dataFillIn/huifuData' }
  if (second.agent_is_new !== 0) return undefined
  if (isAggregated(standing)) return wallet
  if (aggregated === 0 && hasApplied && ['cn', ''].includes(pay_type)) return { page: 'profile/dataFillIn/lusvekData' }
  if (entry === 0 && hasNumber && aggregated === 0 && !hasApplied && isRegional)
    return { page: 'profile/updateSuccess/updateSuccess', query: { pay_type, state: review } }
  if (entry > 0 && isRegional) return { page: 'profile/dataFillIn/checkData', query: { isSubmit: -1, pay_type } }
  if (aggregated === 0 || entry === 0) return { page: 'profile/areaSelect/areaSelect' }
  return undefined
}
