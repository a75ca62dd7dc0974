// These saves replace a whole list. A user who sees only half of it adds an entry. The half that he can't see must stay, or he is
// asked before it is removed.
import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { ids, list } from '../stand-in/answer'
import { roles, subAccounts } from '../stand-in/records/administration'
import { aCategory, aGoods, aTag } from '../stand-in/records/goods'
import { aClerk, aContact, aGroup, aMachine, aPlace } from '../stand-in/records/machines'
import { aCoupon, activities, adverts, materials } from '../stand-in/records/marketing'
import { templates } from '../stand-in/records/templates'
import { accountOf, type World } from '../stand-in/world'

/** Each list has the entries 11 and 13. The user sees 11 and 12. */
const before = [11, 13]
const belongs = (id: number) => before.includes(id)
const activity = { active_title: 'Summer', active_machine_id: '11,13', coupon_id: '1', active_goods_id: '11' }
const world: Partial<World> = {
  machines: [11, 12, 13].map(machine_id =>
    aMachine({
      machine_id,
      machine_title: `M${machine_id}`,
      ...(belongs(machine_id) && { machine_group_id: 7, machine_customer_id: 4, machine_place_id: 9 }),
    }),
  ),
  groups: [aGroup({ group_id: 7, group_title: 'North' })],
  contacts: [aContact({ customer_id: 4, customer_title: 'Elena' })],
  places: [aPlace({ place_id: 9, place_title: 'Station' })],
  clerks: [aClerk({ staff_id: 31, machine_id: '11,12' }), aClerk({ staff_id: 32, machine_id: '11,13' })],
  templates: [templates.make({ temp_id: 5, temp_name: 'Snacks', temp_status: 2, machine_id: before })],
  coupons: [aCoupon({ coupon_id: 1, coupon_state: 2 })],
  activities: [
    activities.make({ ...activity, active_id: 1, active_first: 1 }),
    activities.make({ ...activity, active_id: 2, type: 2 }),
    activities.make({ ...activity, active_id: 3, type: 3 }),
  ],
  materials: [materials.make({ source_id: 1 })],
  adverts: [
    adverts.make({ advert_id: 1, advert_title: 'Summer', advert_first: 1, machine_id: '11,13', source_id: '1' }),
  ],
  goods: [11, 12, 13].map(master_id =>
    aGoods({ master_id, master_title: `M${master_id}`, ...(belongs(master_id) && { master_cate: 3, label: '6' }) }),
  ),
  categories: [aCategory({ cate_id: 3, cate_title: 'Drinks' })],
  tags: [aTag({ label_id: 6, label_title: 'Hot' })],
  roles: [roles.make({ id: 8, title: 'Cook', rule_id: '1,2,91' })],
  subAccounts: [11, 12, 13].map(id => subAccounts.make({ id, nickname: `M${id}`, role_id: belongs(id) ? 8 : 0 })),
}

interface Saved {
  page: PagePath
  /** What the user taps to add the entry 12. */
  taps: readonly string[]
  stored: (world: World) => readonly number[]
}
const picker = '/managementItem_12/salesPromotionAdd/salesSelectEquip'
const assigning = (field: string, of: 'machine_group_id' | 'machine_customer_id' | 'machine_place_id', id: number) => ({
  page: `${picker}?${field}=${id}` as PagePath,
  taps: ['M12', 'common.confirm'],
  stored: ({ machines }: World) => machines.filter(machine => machine[of] === id).map(({ machine_id }) => machine_id),
})
const campaign = (page: PagePath, row: string, button: string, stored: (world: World) => string): Saved => ({
  page,
  taps: [row, 'M12', 'common.confirm', button],
  stored: world => ids(stored(world)),
})
const assignGoods = (query: string, has: (goods: World['goods'][number]) => boolean): Saved => ({
  page: `/managementItem_3/setCategoryGoods/setCategoryGoods?${query}` as PagePath,
  taps: ['M12', 'common.confirm'],
  stored: ({ goods }) => goods.filter(has).map(({ master_id }) => master_id),
})

const saves = {
  'the machines of a group': assigning('group_id', 'machine_group_id', 7),
  'the machines of a contact': assigning('service_id', 'machine_customer_id', 4),
  'the machines of a place': assigning('place_id', 'machine_place_id', 9),
  'the machines of a clerk': {
    page: `${picker}?staff_id=32&staff_machine_ids=11,13`,
    taps: ['M12', 'common.confirm'],
    stored: ({ clerks }) => ids(clerks[1]!.machine_id),
  },
  'the machines of a lane template': {
    page: '/managementItem_5/channelFormwork/formworkMachine?formwork_id=5&machine_type=1',
    taps: ['M12', 'common.confirm', 'common.confirm'],
    stored: ({ templates }) => templates[0]!.machine_id,
  },
  'the machines of an ad': campaign(
    '/managementItem_11/adDetail/adDetail?advert_id=1',
    'pages.advertisement.putMachine',
    'common.confirm',
    ({ adverts }) => adverts[0]!.machine_id,
  ),
  'the machines of a promotion': campaign(
    '/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=1',
    'own.salesPromotion.machines',
    'common.confirm',
    ({ activities }) => activities[0]!.active_machine_id,
  ),
  'the machines of a gift to new users': campaign(
    '/managementItem_12/newUserGift/newUserGiftDetail?active_id=2',
    'pages.market.activityMachine',
    'common.save',
    ({ activities }) => activities[1]!.active_machine_id,
  ),
  'the machines of a gift after a purchase': campaign(
    '/managementItem_12/payGift/payGiftDetail?active_id=3',
    'pages.market.activityMachine',
    'common.save',
    ({ activities }) => activities[2]!.active_machine_id,
  ),
  'the accounts of a role': {
    page: '/managementItem_21/accountNum/accountNum?role_id=8',
    taps: ['M12', '确认(2)'],
    stored: ({ subAccounts }) => subAccounts.filter(({ role_id }) => role_id === 8).map(({ id }) => id),
  },
  'the goods of a category': assignGoods('cate_id=3', goods => goods.master_cate === 3),
  'the goods of a tag': assignGoods('tag_id=6', goods => ids(goods.label).includes(6)),
} satisfies Record<string, Saved>
type Name = keyof typeof saves

const rule_id = menuTable.map(({ mapid }) => mapid)
const clerk: Setup & Partial<World> = {
  ...world,
  accounts: [accountOf('demo', '', { identity: 2, staff_id: 31, account_id: 31, account_level: 2, rule_id })],
}
const levelFour: typeof clerk = {
  ...world,
  accounts: [accountOf('demo', '', { staff_id: 31, account_id: 31, account_level: 4, rule_id })],
}
const firstTwo = (table: 'machines' | 'goods') => (context: { world: World }) => list(context.world[table].slice(0, 2))
const subAccount: Setup & Partial<World> = {
  ...world,
  ...withRights(...rule_id),
  replies: {
    '/nomall/wx/get_machine': firstTwo('machines'),
    '/nomall/goods/index': firstTwo('goods'),
    '/new_admin/role/account_list': () => list([{ id: 11, is_selected: 1 }]),
  },
}

/** Adds the entry 12, up to the last tap. */
async function add(name: Name, setup: Setup & Partial<World>) {
  const { page, taps, stored }: Saved = saves[name]
  const app = await openApp(page, setup)
  for (const tap of taps) await app.tap(tap)
  return { app, now: () => [...stored(app.world)].sort((one, other) => one - other) }
}

describe('the unseen half stays when', () => {
  it.each<[string, Name, Setup & Partial<World>]>([
    ...(Object.keys(saves) as Name[])
      .filter(name => name.startsWith('the machines')) // clerks see all goods and accounts
      .map((name): [string, Name, typeof clerk] => ['a clerk', name, clerk]),
    ['an account of level 4', 'the machines of a group', levelFour],
    ['a sub-account', 'the machines of a clerk', subAccount],
    ['a sub-account', 'the machines of a lane template', subAccount],
    ['a sub-account', 'the machines of an ad', subAccount],
    ['a sub-account', 'the machines of a promotion', subAccount],
    ['a sub-account', 'the machines of a gift to new users', subAccount],
    ['a sub-account', 'the machines of a gift after a purchase', subAccount],
  ])('%s changes %s', async (_, name, setup) => {
    const { now } = await add(name, setup)
    await expect.poll(now).toEqual([11, 12, 13])
  })
  it('a sub-account changes the rights of a role', async () => {
    const app = await openApp('/managementItem_21/roleDetail/roleDetail?role={"id":8}', {
      ...world,
      ...withRights(1, 2, 3, 140), // without the page 91
    })
    await app.tap('operate.statisticsSearch')
    await app.tap('common.confirm')
    await expect.poll(() => app.world.roles[0]!.rule_id).toBe('1,2,3,91')
  })
})

it.each<Name>([
  'the machines of a group',
  'the machines of a contact',
  'the goods of a category',
  'the goods of a tag',
  'the accounts of a role',
])('a sub-account is asked before it removes what it cannot see from %s', async name => {
  const { app, now } = await add(name, subAccount)
  await app.see('您看不到的1')
  expect(now()).toEqual(before)
  await app.tap('common.confirm')
  await expect.poll(now).toEqual([11, 12])
})
