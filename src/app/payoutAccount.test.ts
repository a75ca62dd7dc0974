import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { Phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { switchAccount } from '@/session/switchAccount'

it('keeps one payout account for each kind of machine until the session ends', async () => {
  let takePayoutAccount!: Parameters<NonNullable<Phone['onReturn']>>[0]
  await openApp('profile/bank/bank', { phone: { onReturn: hear => (takePayoutAccount = hear) } })
  const none = { openid: '', name: '', avatar: '' }
  takePayoutAccount({}) // no account
  takePayoutAccount({ openid: 'o3', style: 3 }) // no such kind
  expect([agent.weight_refund_info, agent.car_refund_info]).toEqual([none, none])
  takePayoutAccount({ openid: 'o1', style: 1, name: '王', avatar: 'a.png' })
  takePayoutAccount({ openid: 'o2', style: 2 })
  expect(agent.weight_refund_info).toEqual({ openid: 'o1', name: '王', avatar: 'a.png' })
  expect(agent.car_refund_info).toEqual({ ...none, openid: 'o2' })
  switchAccount()
  expect([agent.weight_refund_info, agent.car_refund_info]).toEqual([none, none])
})
