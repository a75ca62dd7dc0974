import { describe, expect, it } from 'vitest'
import type { AgentProfile } from '@/api/account'
import { standingOf, unread, walletEntry, type Standing } from './walletEntry'

const second = (agent_is_new: unknown, state: unknown = -1) => ({ agent_is_new, state }) as Standing['second']
const wallet = (pay_type: string) => ({ page: 'profile/myWallet/myWallet', query: { pay_type } })
const regions = { page: 'profile/areaSelect/areaSelect' }
const aggregated = { page: 'profile/dataFillIn/lusvekData' }
const secondProvider = { page: 'profile/dataFillIn/huifuData' }
const review = (pay_type: string) => ({ page: 'profile/dataFillIn/checkData', query: { isSubmit: -1, pay_type } })

describe('the wallet entry leads', () => {
  it.each<[who: string, standing: Partial<Standing>, to: unknown]>([
    ['who is registered with the second provider to the wallet', { second: second(1, 2) }, wallet('')],
    ['him there also when the state is a text', { second: second(1, '2'), payType: 'tw', entry: 1 }, wallet('tw')],
    ['who applied there to that page', { second: second(1, 0), aggregated: 1 }, secondProvider],
    ['who was refused there to that page', { second: second(1, 1), payType: 'cn' }, secondProvider],
    ['who has an odd record there nowhere', { second: second('1', 2), aggregated: 1 }, undefined],
    ['who is registered on the mainland to the wallet', { aggregated: 1, payType: 'cn', entry: 1 }, wallet('cn')],
    ['who is registered in Malaysia to the wallet', { aggregated: 2, payType: 'MYR' }, wallet('MYR')],
    ['whose application is half-way to its form', { hasApplied: true }, aggregated],
    ['him there also on the mainland', { hasApplied: true, payType: 'cn', entry: 1 }, aggregated],
    ['who has another region to its review', { hasApplied: true, payType: 'tw', entry: 1 }, review('tw')],
    ['a registered operator of a region to its review', { aggregated: 2, payType: 'mo', entry: 1 }, review('mo')],
    ['him to the regions when nothing is in force', { aggregated: 2, payType: 'mo', entry: 0 }, regions],
    ['him nowhere when that is not known', { aggregated: 2, payType: 'mo' }, undefined],
    [
      'whose application has a number to its result',
      { hasNumber: true, payType: 'sh', entry: 0 },
      { page: 'profile/updateSuccess/updateSuccess', query: { pay_type: 'sh', state: 'INIT' } },
    ],
    [
      'who handed in data, too, to the regions',
      { hasNumber: true, hasApplied: true, payType: 'sh', entry: 0 },
      regions,
    ],
    ['who is newly come to the regions', { entry: 0 }, regions],
    ['who has begun in Malaysia to the regions', { payType: 'MYR', entry: 1 }, regions],
  ])('%s', (_, standing, to) => expect(walletEntry({ ...unread, ...standing })).toEqual(to))
})

const profile = { agent_entry_status: 1, agent_adapay_status: 0, pay_type: 'sh' } as AgentProfile
it.each([
  ['deployment 1 tells of the review', 1, { heli_status: 'OVERRULE' }, { review: 'OVERRULE' }],
  ['deployment 1 without a review', 1, { heli_status: '' }, { review: 'NONE' }],
  ['deployment 2 gives applications a number', 2, { agent_order_no: 'A1', heli_status: 'X' }, { hasNumber: true }],
  ['numbers may be texts', 4, { agent_entry_status: '1', agent_adapay_status: '0' } as never, {}],
  ['who is new may have none', 4, { agent_entry_status: null, agent_adapay_status: '' } as never, { entry: 0 }],
  ['the others know neither', 4, { agent_order_no: 'A1', heli_status: 'OVERRULE' }, {}],
])('%s', (_, mode, more, told) =>
  expect(standingOf({ ...profile, ...more }, mode)).toEqual({ payType: 'sh', entry: 1, aggregated: 0, ...told }),
)
