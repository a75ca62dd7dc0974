import { expect, it, vi } from 'vitest'
import { usePhone } from '@/platform/phone'
import { agent } from '@/session/agent'
import * as account from './account'
import * as administration from './administration'
import * as advertising from './advertising'
import * as merchant from './merchant'
import * as olderAccounts from './olderAccounts'
import type { Answer } from './operation'

vi.hoisted(() => vi.stubGlobal('location', new URL('http://app')))
vi.mock('@/deployment', async real => ({ ...(await real<object>()), taiwanUrl: 'https://bills.example' }))
usePhone({ sendChange: (...change) => fetch(...change) })

/** Replies to every request with this body. Returns a function that returns the last request. */
function reply(body: unknown) {
  const fetch = vi.fn<(address: string, init: RequestInit) => Promise<Response>>(async () =>
    typeof body === 'string' ? new Response(body) : Response.json(body),
  )
  vi.stubGlobal('fetch', fetch)
  agent.agent_info = { token: 'secret', account_id: 3, account_level: 2 }
  return () => {
    const [address, { method, headers, body, ...more }] = fetch.mock.lastCall!
    const { Authorization: token } = headers as Record<string, string>
    return { address, method, token, form: body, ...(more as { again?: boolean; reads?: boolean }) }
  }
}

const success = { state: 1, data: { list: [] } }

it.each<[string, () => Promise<Answer<unknown>>, object]>([
  [
    "loads a Taiwanese operator's bill from the region's own server",
    () => account.getDataTw({ add_id: 7, date: '2026-02-03' }),
    { address: 'https://bills.example/nomall/agent/tw_info' },
  ],
  [
    'loads a static file by GET',
    account.getCityData.city,
    { address: expect.stringContaining('http://app/static/cityData/city.json?'), method: 'GET' },
  ],
  [
    'sends merchant data without the field `os`',
    () =>
      merchant.saveData({
        ...({ add_id: 7, add_merchant_type: 1 } as Parameters<typeof merchant.saveData>[0]),
        agreeProtocol: 3,
        bkCode: '102',
      }),
    { form: 'add_id=7&add_merchant_type=1&agreeProtocol=3&bkCode=102&account_id=3&account_level=2' },
  ],
  ['loads the tree of rights without a token', olderAccounts.rolePermissions, { token: undefined }],
  [
    "sends the given accounts as `account_id`, not the user's own",
    () => administration.bindAccountNum({ agent_id: 7, role_id: '', account_id: '4,5' }),
    { form: 'agent_id=7&role_id=&account_id=4%2C5&os=3' },
  ],
  [
    'unbinds a phone without sending an email address',
    () => account.setEmailOrPhone({ add_id: 7, phone: 0 }),
    { form: 'type=1&add_id=7&phone=0&account_id=3&account_level=2&os=3' },
  ],
])('%s', async (_, send, expected) => {
  const sent = reply(success)
  await send()
  expect(sent()).toMatchObject(expected)
})

it('lets browsers resend changes of a profile, but nothing that registers, orders or pays', async () => {
  const resent: string[] = []
  for (const [name, operation] of Object.entries({ ...account, ...merchant })) {
    if (typeof operation !== 'function') continue
    const sent = reply(success)
    await (operation as (fields: object) => Promise<unknown>)({})
    if (sent().again && !sent().reads) resent.push(name)
  }
  expect(resent.sort()).toEqual(['changeAgentPwd', 'changeLicense', 'setEmailOrPhone'])
})

const advert = {
  advert_start_date: '2026-06-01',
  advert_end_date: '2026-06-30',
  advert_start_time: '00:00:00',
  advert_end_time: '23:59:59',
  advert_cycle: '7',
  advert_site: 1,
  advert_first: 3,
}
const withdrawals = () => account.getWithdrawalRecord({ agent_id: 7, start_time: '', end_time: '', page: 1, style: 1 })
const regions = { Zhejiang: { items: { Hangzhou: { items: { Xihu: '1' } } } } }

it.each<[string, unknown, () => Promise<Answer<unknown>>, unknown]>([
  [
    'reads the data in a script file',
    `var threeSelectData =${JSON.stringify(regions)};\n`,
    merchant.get_adapay_pro,
    regions,
  ],
  ['rejects an error page in place of a script file', '<html>busy</html>', merchant.get_adapay_pro, 'failed'],
  ['rejects a file of regions if its `code` is not 1', { code: 0, data: [] }, account.getCityData.province, 'failed'],
  [
    'reads a bill with a letter between date and time',
    { state: 1, data: { list: [{ datetime: '2026-02-03T10:20:30' }], money: { money: 5 } } },
    () => account.getDataTw({ add_id: 7, date: '2026-02-03' }),
    { rows: [{ datetime: '2026-02-03 10:20:30' }], money: { money: 5 } },
  ],
  ['reads missing data as no payouts', { state: 1, data: null }, withdrawals, []],
  ["rejects payouts that aren't a list", { state: 1, data: { none: true } }, withdrawals, 'failed'],
  [
    'reads the balance of an unused wallet as 0',
    { state: 1, data: [] },
    () => account.getWithdrawalMoney({ agent_id: 7 }),
    { balance: 0, ali_balance: 0, accumulative: 0, rate: 0 },
  ],
  [
    'reads a missing registration as an empty form',
    { state: 1, data: { list: [] } },
    () => merchant.getMerchantInfo({ agent_id: 7 }),
    {},
  ],
  [
    'reads the counts of system messages even if the reply lists none',
    { state: 1, data: { list: '', total_count: 9, dispose_count: 2 } },
    () => administration.getSystemList({ agent_id: 7, page: 1 }),
    { rows: [], count: 9, untreated: 2 },
  ],
  [
    'reads system messages with their counts',
    { state: 1, data: { list: [{ id: 5, state: 1, name: 'Upgrade' }, 'odd'], total_count: '9', dispose_count: 2 } },
    () => administration.getSystemList({ page: 1 }),
    { rows: [expect.objectContaining({ id: 5, state: 1, name: 'Upgrade' })], count: 9, untreated: 2 },
  ],
  [
    'reads which accounts have a role',
    { state: 1, data: { list: ['1', '0', 1, 0, null].map((is_selected, n) => ({ id: n + 11, is_selected })) } },
    () => administration.getRoleAccountList({ id: 8 }),
    [11, 13],
  ],
  [
    'reads ids that arrive as an array or joined by commas',
    { state: 1, data: { list: { ...advert, machine_id: [4, 5], source_id: '6,7' } } },
    () => advertising.checkAdvertising({ advert_id: 1 }),
    { ...advert, machine_id: ['4', '5'], source_id: ['6', '7'] },
  ],
  [
    "rejects a role whose rights aren't ids",
    { state: 1, data: { list: { title: 'Cook', rule_id: '1,x' } } },
    () => administration.getRoleInfo({ id: 1 }),
    'failed',
  ],
  [
    'rejects an advert without the field `source_id`',
    { state: 1, data: { list: { ...advert, machine_id: '4' } } },
    () => advertising.checkAdvertising({ advert_id: 1 }),
    'failed',
  ],
])('%s', async (_, body, ask, expected) => {
  reply(body)
  const answer = await ask()
  expect(answer.ok ? answer.value : answer.lost).toEqual(expected)
})
