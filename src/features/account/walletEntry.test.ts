import { describe, expect, it } from 'vitest'
import type { AgentProfile } from '@/api/account'
import { standingOf, unread, walletEntry, type RegistrationStatus } from './walletEntry'

const second = (agent_is_new: unknown, state: unknown = -1) => ({ agent_is_new, state }) as RegistrationStatus['second']
const wallet = (pay_type: string) => ({ page: 'profile/myWallet/myWallet', query: { pay_type } })
const regions = { page: 'profile/areaSelect/areaSelect' }
const aggregated = { page: 'profile/dataFillIn/lusvekData' }
const secondProvider = { page: 'profile/dataFillIn/huifuData' }
const review = (pay_type: string) => ({ page: 'profile/dataFillIn/checkData', query: { isSubmit: -1, pay_type } })

describe('the wallet entry opens', () => {
  it.each<[who: string, standing: Partial<RegistrationStatus>, to: unknown]>([
    ['the wallet if registered with the second provider', { second: second(1, 2) }, wallet('')],
    [
      "the wallet if the second provider's state is a text",
      { second: second(1, '2'), payType: 'tw', entry: 1 },
      wallet('tw'),
    ],
    [
      "the second provider's page if it reviews an application",
      { second: second(1, 0), aggregated: 1 },
      secondProvider,
    ],
    [
      "the second provider's page if it has refused the application",
      { second: second(1, 1), payType: 'cn' },
      secondProvider,
    ],
    ["nothing if the second provider's record is invalid", { second: second('1', 2), aggregated: 1 }, undefined],
    ['the wallet if registered on the mainland', { aggregated: 1, payType: 'cn', entry: 1 }, wallet('cn')],
    ['the wallet if registered in Malaysia', { aggregated: 2, payType: 'MYR' }, wallet('MYR')],
    ['the application form if an application is unfinished', { hasApplied: true }, aggregated],
    [
      'the application form if an application is unfinished on the mainland',
      { hasApplied: true, payType: 'cn', entry: 1 },
      aggregated,
    ],
    [
      'the review if an application is unfinished in another region',
      { hasApplied: true, payType: 'tw', entry: 1 },
      review('tw'),
    ],
    ['the review if registered with a regional channel', { aggregated: 2, payType: 'mo', entry: 1 }, review('mo')],
    ['the regions if the regional channel has no data in force', { aggregated: 2, payType: 'mo', entry: 0 }, regions],
    ["nothing if the regional channel's data is unknown", { aggregated: 2, payType: 'mo' }, undefined],
    [
      'the result if the application has a number',
      { hasNumber: true, payType: 'sh', entry: 0 },
      { page: 'profile/updateSuccess/updateSuccess', query: { pay_type: 'sh', state: 'INIT' } },
    ],
    [
      'the regions if there is also data for the aggregated payment',
      { hasNumber: true, hasApplied: true, payType: 'sh', entry: 0 },
      regions,
    ],
    ['the regions for a new operator', { entry: 0 }, regions],
    ['the regions if registration has begun in Malaysia', { payType: 'MYR', entry: 1 }, regions],
  ])('%s', (_, standing, to) => expect(walletEntry({ ...unread, ...standing })).toEqual(to))
})

const profile = { agent_entry_status: 1, agent_adapay_status: 0, pay_type: 'sh' } as AgentProfile
it.each([
  ['reads the review on deployment 1', 1, { heli_status: 'OVERRULE' }, { review: 'OVERRULE' }],
  ['reads a missing review as "NONE" on deployment 1', 1, { heli_status: '' }, { review: 'NONE' }],
  [
    'reads whether applications have a number on deployment 2',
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
    "ignores the application's number and review on other deployments",
    4,
    { agent_order_no: 'A1', heli_status: 'OVERRULE' },
    {},
  ],
])('%s', (_, mode, more, told) =>
  expect(standingOf({ ...profile, ...more }, mode)).toEqual({ payType: 'sh', entry: 1, aggregated: 0, ...told }),
)
