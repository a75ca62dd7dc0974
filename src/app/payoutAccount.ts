import { agent } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'

const setters = new Map([
  [1, agent.setWeightRefundOpenid],
  [2, agent.setCarRefundOpenid],
])

// An account left behind would receive the next operator's money.
onSessionEnd(agent.forgetPayoutAccounts)

/**
 * Keeps, for this session, the payout account that the operator has bound in the customers' mini-program. `style`: 1 weighing
 * cabinets, 2 children's cars.
 */
export function takePayoutAccount({ openid, style, name, avatar }: Record<string, unknown>): void {
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  if (text(openid)) setters.get(Number(style))?.(text(openid), text(name), text(avatar))
}
