import { expect, it, vi } from 'vitest'
import type { Answer } from '@/api/operation'
import { usePhone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { encrypt, openCipher } from '@/session/cipher'
import { anOrder } from './records/sales'
import { createStandIn } from './standIn'
import { makeWorld, type World } from './world'

// The app reads `location`, which Node doesn't have.
vi.hoisted(() => vi.stubGlobal('location', new URL('http://stand-in')))
usePhone({ sendChange: (...change) => fetch(...change) })

await openCipher()

type Operation = (fields: object) => Promise<Answer<unknown>>

/** Ids of existing records, and other valid values. Each operation sends only the fields that it knows. */
const fields = {
  agent_id: 7,
  add_id: 7,
  account_id: 12,
  id: 12,
  page: 1,
  type: 1,
  state: 1,
  status: 2,
  info_type: 1,
  machine_id: 43,
  machine_code: '860921043',
  code: '860921043',
  machine_dev: 203,
  tar_machine_id: 43,
  place_id: 1,
  group_id: 1,
  customer_id: 1,
  staff_id: 31,
  channel_id: 43002,
  name: '02',
  channel_name: '02',
  temp_id: 12,
  rep_id: 13,
  master_id: 3,
  goods_id: 3,
  cate_id: 3,
  label_id: 1,
  co_id: 1,
  detail_id: 50_001_000,
  collocation_id: 43_000,
  orders_id: 1,
  order_id: 1,
  orders_out: 'DD0000000001',
  user_id: 5001,
  uid: 5001,
  recharge_id: 1,
  network_id: 1,
  coupon_id: 1,
  active_id: 1,
  advert_id: 1,
  picture_id: 1,
  source_id: 1,
  url: '/pictures/1.png',
  username: 'new',
  mobile: '13700000000',
  pass: encrypt('secret1'),
  amount: 1,
  refund_set: 10,
  password: 'new',
  password_confirm: 'new',
  password1: 'new',
  password2: 'new',
}
/** Different or additional values, by operation. */
const special: Record<string, object> = {
  recipeColDetail: { code: '860921118', cate_id: 118_000 },
  getCollocationDetail: { code: '860921118', cate_id: 118_000 },
  getRecipeDetail: { cate_id: 118_000 },
  recipeCollocate: { machine_id: 118, collocation_id: 118_000 },
  changeCollocate: { machine_id: 118, collocation_id: 118_000 },
  getCloudColDetailNew: { detail_id: 50_028_000 },
  getCandyCollocationDetail: { id: 140_000 },
  updateCandyCollocation: { machine_id: 140, id: 140_000 },
  goodsPushUpdate: { picture_title: 'Summer', picture_machine_id: 118, picture_goods_id: 118_000 },
  createOfflineCard: { shopp_arr: '{"orderReqs":[{"channel_id":43002,"goods_id":543002,"goods_num":1}]}' },
  changeOfflineCard: { id: '10007919' },
  putInGoodsListNew: { goods_id: 9001 },
  addToBlacklist: { id: 25_001 },
  removeBlacklist: { id: 25_001 },
  removeBlackList: { uid: 5007 },
  identifyMessage: { req_type: 1 },
  msgRemindList: { req_type: 1 },
  msgEdit: { req_type: 1 },
  editSystem: { id: 301 },
  getBankCode: { add_branchcard_title: 'Xihu branch' },
  settleIn: { mer_type: 1 },
  orderRefund: { orders_refund_money: 5 },
  carOrderRefund: { refund_money: 5 },
  refuseRefund: { orders_id: 2 },
  carOrderCancel: { orders_out: 'DD0000000003' },
  confirmCarOrder: { orders_out: 'DD0000000003', time: 20 },
  changeAbnormalOrders: { orders_id: 4, money: 5 },
  comProfitOrders: { type: 0 },
  userWithdrawal: { openid: 'o-7' },
  payServiceRenewal: { json: '{"year":1,"machine_id":"43"}' },
}
/** An order for each kind of decision, and one for `comProfitOrders`. */
const undecided = ({ machines }: World) => {
  const at = (family: number) => machines.find(machine => machine.machine_has_type === family)!.machine_id
  return [
    anOrder({ id: 1, machine_id: 43 }),
    anOrder({ id: 2, machine_id: 43, orders_state: 21 }),
    anOrder({ id: 3, machine_id: at(9), orders_state: 10, ask: 2 }),
    anOrder({ id: 4, machine_id: at(6), orders_state: 10 }),
    anOrder({ id: 5, machine_id: at(2) }), // for `comProfitOrders`: the machine belongs to a community
  ]
}
/** Operations that can't succeed: no machine is about to expire, `delLicense` has no path, `uploadMaterial` takes a file. */
const excluded = ['checkTimeLimit', 'delLicense', 'uploadMaterial']

const modules = import.meta.glob<Record<string, unknown>>(
  [
    '../src/api/*.ts',
    '!../src/api/{entry,oddReplies,operation,pictureSize,request,uploads}.ts',
    '!../src/api/*.test.ts',
  ],
  { eager: true },
)
/** Flattens groups of operations, such as `settingRefund`. */
const ungrouped = ([name, exported]: [string, unknown]): [string, unknown][] =>
  typeof exported === 'object'
    ? Object.entries(exported ?? {}).map(([part, one]) => [`${name}.${part}`, one])
    : [[name, exported]]
const operations = Object.entries(modules).flatMap(([file, exported]) =>
  Object.entries(exported)
    .flatMap(ungrouped)
    .filter((entry): entry is [string, Operation] => typeof entry[1] === 'function' && !excluded.includes(entry[0]))
    .map(([name, operation]) => [name, file.replace(/.*\//, ''), operation] as const),
)

it.each(operations)('%s of %s gets a reply that the app accepts', async (name, _, operation) => {
  const example = makeWorld()
  const { handle, world } = createStandIn({ ...example, orders: undecided(example) })
  world.tokens.token = 'demo'
  agent.agent_info = { ...world.accounts[0]!.record, token: 'token' }
  let mayBeResent: boolean | undefined
  vi.stubGlobal('fetch', (path: string, init: RequestInit & { again?: boolean; reads?: boolean }) => {
    mayBeResent = init.again && !init.reads
    return handle(new Request(path, init))
  })
  const tables = Object.entries(world).filter((entry): entry is [keyof World, unknown[]] => Array.isArray(entry[1]))
  const sizes = tables.map(([table, rows]) => [table, rows.length] as const)
  const send = async () => {
    const { ok, msg, body } = await operation({ ...fields, ...special[name] })
    expect(ok, `${msg} ${JSON.stringify(body)?.slice(0, 300)}`).toBe(true)
  }
  await send()
  if (!mayBeResent) return
  // Browsers may resend this change, so the second must neither fail nor change more. A second deletion fails.
  const stored = JSON.stringify(world)
  await send()
  expect(JSON.stringify(world)).toBe(stored)
  expect(sizes.filter(([table, size]) => (world[table] as unknown[]).length < size)).toEqual([])
})
