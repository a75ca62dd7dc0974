import { agent } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'

const takenBy = new Map([
  [1, agent.setWeightRefundOpenid],
  [2, agent.setCarRefundOpenid],
])

// Otherwise the next operator's money would go to the previous one.
onSessionEnd(agent.forgetPayoutAccounts)

/** Stores the payout account that the consumer mini-program returns after the operator has bound one there. */
export function takePayoutAccount({ openid, style, name, avatar }: Record<string, unknown>): void {
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  if (text(openid)) takenBy.get(Number(style))?.(text(openid), text(name), text(avatar))
}
