import { describe, expect, it } from 'vitest'
import type { AgentProfile } from '@/api/account'
import { registrationStatusOf, unknownStatus, walletEntry, type RegistrationStatus } from './walletEntry'

const second = (agent_is_new: unknown, state: unknown = -1) => ({ agent_is_new, state }) as RegistrationStatus['second']
const wallet = (pay_type: string) => ({ page: 'profile/myWallet/myWallet', query: { pay_type } })
const regions = { page: 'profile/areaSelect/areaSelect' }
const aggregated = { page: 'profile/dataFillIn/lusvekData' }
const secondProvider = { page: 'profile/dataFillIn/huifuData' }
const review = (pay_type: string) => ({ page: 'profile/dataFillIn/checkData', query: { isSubmit: -1, pay_type } })

describe('"My wallet" opens', () => {
  it.each<[who: string, standing: Partial<RegistrationStatus>, to: unknown]>([
    ['the wallet if registered with the second payment provider', { second: second(1, 2) }, wallet('')],
    [
      'the wallet if registered with the second payment provider, even if `state` arrives as a text',
      { second: second(1, '2'), payType: 'tw', entry: 1 },
      wallet('tw'),
    ],
    [
      "the second payment provider's page if the application is in review",
      { second: second(1, 0), aggregated: 1 },
      secondProvider,
    ],
    [
      "the second payment provider's page if the application was refused",
      { second: second(1, 1), payType: 'cn' },
      secondProvider,
    ],
    ['nothing if `agent_is_new` is neither the number 0 nor 1', { second: second('1', 2), aggregated: 1 }, undefined],
    ['the wallet if registered on the mainland', { aggregated: 1, payType: 'cn', entry: 1 }, wallet('cn')],
    ['the wallet if registered in Malaysia', { aggregated: 2, payType: 'MYR' }, wallet('MYR')],
    [
      'the application form if an application to the payment aggregator is unfinished',
      { hasApplied: true },
      aggregated,
    ],
    [
      'the application form if an application to the payment aggregator is unfinished on the mainland',
      { hasApplied: true, payType: 'cn', entry: 1 },
      aggregated,
    ],
    [
      'the review page if registered with a regional channel, even if an application to the payment aggregator is unfinished',
      { hasApplied: true, payType: 'tw', entry: 1 },
      review('tw'),
    ],
    ['the review page if registered with a regional channel', { aggregated: 2, payType: 'mo', entry: 1 }, review('mo')],
    [
      'the choice of region if the operator is not yet registered with the channel of his region',
      { aggregated: 2, payType: 'mo', entry: 0 },
      regions,
    ],
    [
      'nothing if it is unknown whether the operator is registered with the channel of his region',
      { aggregated: 2, payType: 'mo' },
      undefined,
    ],
    [
      'the result page if the application for a regional channel has a number',
      { hasNumber: true, payType: 'sh', entry: 0 },
      { page: 'profile/updateSuccess/updateSuccess', query: { pay_type: 'sh', state: 'INIT' } },
    ],
    [
      'the choice of region if there are applications both for a regional channel and to the payment aggregator',
      { hasNumber: true, hasApplied: true, payType: 'sh', entry: 0 },
      regions,
    ],
    [
      'the choice of region if an application has a number, but is for no regional channel',
      { hasNumber: true, payType: 'cn', entry: 0 },
      regions,
    ],
    ['the choice of region for a new operator', { entry: 0 }, regions],
    ['the choice of region if registration has begun in Malaysia', { payType: 'MYR', entry: 1 }, regions],
  ])('%s', (_, standing, to) => expect(walletEntry({ ...unknownStatus, ...standing })).toEqual(to))
})

const profile = { agent_entry_status: 1, agent_adapay_status: 0, pay_type: 'sh' } as AgentProfile
it.each([
  ['reads the state of the review in `developmentMode` 1', 1, { heli_status: 'OVERRULE' }, { review: 'OVERRULE' }],
  ['reads a missing review as "NONE" in `developmentMode` 1', 1, { heli_status: '' }, { review: 'NONE' }],
  [
    'reads whether the application has a number in `developmentMode` 2',
    2,
    { agent_order_no: 'A1', heli_status: 'X' },
    { hasNumber: true },
  ],
  ['accepts states that arrive as texts', 4, { agent_entry_status: '1', agent_adapay_status: '0' } as never, {}],
  [
    'accepts missing states of a new operator',
    4,
    { agent_entry_status: null, agent_adapay_status: '' } as never,
    { entry: 0 },
  ],
  [
    "ignores the application's number and review in other modes",
    4,
    { agent_order_no: 'A1', heli_status: 'OVERRULE' },
    {},
  ],
])('%s', (_, mode, more, expected) =>
  expect(registrationStatusOf({ ...profile, ...more }, mode)).toEqual({
    payType: 'sh',
    entry: 1,
    aggregated: 0,
    ...expected,
  }),
)
