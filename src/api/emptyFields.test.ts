// Records are read even if fields are empty or missing, or if numbers arrive as texts.
import { expect, it, vi } from 'vitest'
import { agent } from '@/session/agent'
import { getRoleInfo } from './administration'
import { checkAdvertising, goodsPushInfo } from './advertising'
import { getCandyCollocationDetail, recipeColDetail } from './drinks'
import { login } from './entry'
import { getGoodsDetail, getGoodsList } from './goods'
import { getFormworkDetail } from './lanes'
import { checkMachineMessage, getMachineInit, getParaSetting } from './machines'
import { checkActive } from './marketing'
import { getPromotionConfig, getUserBalance } from './members'
import { checkAgentData } from './merchant'
import type { Answer } from './operation'

// Vitest runs a hoisted callback before it loads the imports. As a plain statement, this would run
// only after them, too late for a module that reads `location` while it loads.
vi.hoisted(() => vi.stubGlobal('location', new URL('http://app')))

// Each row holds a title, a request, the `data` of the server's reply, and the part of the result
// to check. `ask` is a function, so that no request starts while the table is built, before
// `fetch` and the session are set. `data` has to be nested as the reader expects:
// `recipeColDetail` takes the fields directly, `getCandyCollocationDetail` takes them under
// `list`. For example, `login` turns the rights ['8', '9'] into the text "8,9" and then into [8,
// 9], but '0' becomes [0], a single zero, and is returned as the number 0.
it.each<[what: string, ask: () => Promise<Answer<unknown>>, data: object, gives: object]>([
  [
    'goods without category and tags',
    () => getGoodsDetail({ master_id: 1 }),
    { master_title: 'Tea', master_price: null, master_cate: null, label: null },
    { master_cate: 0, label: [] },
  ],
  [
    'listed goods without category and tags',
    () => getGoodsList({ page: 1, keywords: '' }),
    { list: [{ master_id: 1, master_cate: '', label: null }] },
    [{ master_cate: 0, label: '' }],
  ],
  [
    'a machine without group, place, contact and picture',
    () => checkMachineMessage({ machine_id: 1 }),
    {
      list: {
        machine_code: 860,
        machine_has_address: null,
        machine_group_id: null,
        machine_place_id: null,
        machine_customer_id: '',
        machine_scan_pic: null,
      },
    },
    { machine_code: '860', machine_group_id: 0, machine_place_id: 0, machine_customer_id: 0, machine_scan_pic: 0 },
  ],
  [
    'a machine without a password',
    () => getParaSetting({ code: '1' }),
    { list: { count_down: '300', is_pwd: null } },
    { is_pwd: 0 },
  ],
  [
    'a machine without game settings',
    () => getMachineInit({ code: '1' }),
    { machine_game_total: null, machine_game_price: null, machine_game_pay: null },
    { machine_game_total: '', machine_game_price: '', machine_game_pay: 0 },
  ],
  [
    'a promotion without coupons',
    () => checkActive({ active_id: 1 }),
    {
      list: {
        active_id: 1,
        active_range: '1',
        active_time_start: null,
        active_time_end: null,
        detail: [4],
        goods: [7],
      },
    },
    { detail: [4], coupon: [] },
  ],
  [
    'an advert without a machine',
    () => checkAdvertising({ advert_id: 1 }),
    {
      list: {
        advert_site: 1,
        advert_first: '2',
        advert_cycle: '7',
        machine_id: {},
        source_id: '5',
        advert_start_date: null,
        advert_end_date: null,
        advert_start_time: null,
        advert_end_time: null,
      },
    },
    { machine_id: [], source_id: ['5'], advert_start_date: '' },
  ],
  [
    'a product push without goods and picture',
    () => goodsPushInfo({ picture_id: 1 }),
    {
      list: {
        picture_start_date: '',
        picture_end_date: '',
        picture_start_time: '',
        picture_end_time: '',
        picture_cycle: '7',
        picture_first: 1,
        picture_machine_id: 4,
        picture_goods_id: null,
        picture_source_id: null,
      },
      goods: null,
    },
    { push: { picture_goods_id: '', picture_source_id: 0 }, drinks: [] },
  ],
  [
    'a drink without category and recipe',
    () => recipeColDetail({ code: '1', cate_id: 1 }),
    { collocation_state: 1, goods_master_id: null, coll_cate_id: null, info: [] },
    { coll_cate_id: 0, info: {} },
  ],
  [
    'a cotton candy whose goods were deleted',
    () => getCandyCollocationDetail({ id: 1 }),
    { list: { coll_set: 2, master_id: null } },
    { master_id: 0 },
  ],
  [
    'a member whose balance is null',
    () => getUserBalance({ user_id: 1 }),
    { list: { uid: 1, card_level_id: null, balance: null } },
    { balance: 0 },
  ],
  [
    'referral settings without a picture',
    () => getPromotionConfig(),
    { list: { point: '1.00', push_point: 5, push_image: null } },
    { push_image: '' },
  ],
  [
    'an operator whose registration state is null',
    () => checkAgentData(),
    { list: { agent_is_new: null, state: null, mobile: null } },
    { agent_is_new: 0, state: -1, mobile: '' },
  ],
  [
    'an operator whose registration state is missing',
    () => checkAgentData(),
    { list: { agent_is_new: null } },
    { agent_is_new: 0, state: -1, mobile: '' },
  ],
  [
    'a session whose numbers are texts',
    () => login({ jm: '' }),
    { list: { token: 'a', identity: '1', account_level: '2', rule_id: ['8', '9'], show_title_set: '0' } },
    { identity: 1, account_level: 2, rule_id: [8, 9], show_title_set: 0 },
  ],
  [
    'a session of the main account, whose rights are 0',
    () => login({ jm: '' }),
    { list: { token: 'a', identity: '1', account_level: '1', rule_id: '0' } },
    { account_level: 1, rule_id: 0 },
  ],
  [
    'a template for a weighing cabinet with one door',
    () => getFormworkDetail.trays({ temp_id: 1 }),
    { list: { temp_channel_new: [], temp_a_door_lock: 1, temp_b_door_lock: null } },
    { temp_b_door_lock: 0 },
  ],
  [
    'a role with no fields but its rights',
    () => getRoleInfo({ id: 1 }),
    { list: { rule_id: '1,2' } },
    { rule_id: '1,2' },
  ],
  ['a role without rights', () => getRoleInfo({ id: 1 }), { list: { state: 1, rule_id: null } }, { rule_id: '' }],
])('reads %s', async (_, ask, data, gives) => {
  // Answers each request alike, whatever its address and parameters, so the rows test how replies
  // are read and not what is sent. The reply is built inside the function because a response's
  // body can be read only once. Passing through JSON keeps a null as null, while a field set to
  // undefined would vanish.
  vi.stubGlobal('fetch', () => Promise.resolve(Response.json({ state: '1', msg: '', data })))
  // All rows share this object, so it is set before the request is made. `getGoodsDetail` and
  // others name `agent_id` among their parameters, but their rows don't pass it. The level 2 here
  // is independent of the `account_level` that the `login` rows expect, which comes from their
  // replies.
  agent.agent_info = { token: 'secret', account_id: 3, account_level: 2 }
  // If the request throws, the row fails here. An answer that isn't `ok` gets through to the next
  // line.
  const answer = await ask()
  // An answer that isn't `ok` yields its falsy `ok` instead of a record, which can't match, so the
  // row fails. Fields that a row doesn't list are ignored: the first row sends a null
  // `master_price`, but its result isn't checked. Arrays must agree in length, so `coupon: []`
  // demands an empty list, while the objects in an array may have further fields, such as
  // `master_id` in the listed goods.
  expect(answer.ok && answer.value).toMatchObject(gives)
})
