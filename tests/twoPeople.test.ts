// Two people have one record open, and each changes another part of it: both changes stand.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { aCategory, aTag } from '../stand-in/records/goods'
import { aContact } from '../stand-in/records/machines'
import { aRechargePlan } from '../stand-in/records/members'
import type { World } from '../stand-in/world'

type App = Awaited<ReturnType<typeof openApp>>
interface Editing {
  page: PagePath
  given: Partial<World>
  mine: (app: App) => Promise<unknown>
  /** What the colleague has saved meanwhile. */
  came: (world: World) => unknown
  stored: (world: World) => unknown
  both: object
}
const plan = { recharge_id: 7, recharge_title: 'Summer', recharge_money: 100, recharge_free: 10 }

const editors: Record<string, Editing> = {
  'a contact': {
    page: '/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":4}',
    given: {
      contacts: [
        aContact({
          customer_id: 4,
          customer_title: 'Day',
          customer_mobile: '139',
          customer_pic: '/1',
          customer_qr: '/2',
        }),
      ],
    },
    mine: app => app.fill('pages.customerService.name', 'Night'),
    came: ({ contacts }) => Object.assign(contacts[0]!, { customer_mobile: '138', customer_time: '20000400' }),
    stored: ({ contacts }) => contacts[0],
    both: { customer_title: 'Night', customer_mobile: '138', customer_time: '20000400' },
  },
  'a category': {
    page: '/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}',
    given: { categories: [aCategory({ cate_id: 1, cate_title: 'Tea', cate_alias_title: 'Чай' })] },
    mine: app => app.fill('分类名称1', 'Green tea'),
    came: ({ categories }) => Object.assign(categories[0]!, { cate_alias_title: '' }),
    stored: ({ categories }) => categories[0],
    both: { cate_title: 'Green tea', cate_alias_title: '' },
  },
  'a tag': {
    page: '/managementItem_3/goodsTagDetail/goodsTagDetail?tag={"label_id":5}',
    given: { tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,1' })] },
    mine: app => app.fill('own.goodsTagDetail.tagName', 'Cold'),
    came: ({ tags }) => Object.assign(tags[0]!, { label_colour: '0,0,255,0.5' }),
    stored: ({ tags }) => tags[0],
    both: { label_title: 'Cold', label_colour: '0,0,255,0.5' },
  },
  'what referrals bring': {
    page: '/managementItem_7/promotion/set',
    given: {},
    mine: app => app.fill('promotionSet.giftUponSuccessfulInvitation', '30'),
    came: ({ singles }) => Object.assign(singles[7]!.promotion, { point: 200, push_image: '/new.png' }),
    stored: ({ singles }) => singles[7]!.promotion,
    both: { point: '200', push_point: '30', push_image: '/new.png' },
  },
  'a recharge plan': {
    page: '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}',
    given: { rechargePlans: [aRechargePlan(plan)] },
    mine: app => app.fill('pages.goods.name', 'Autumn'),
    came: ({ rechargePlans }) => Object.assign(rechargePlans[0]!, { recharge_money: 50, recharge_level_id: 1 }),
    stored: ({ rechargePlans }) => rechargePlans[0],
    both: { recharge_title: 'Autumn', recharge_money: 50, recharge_free: 10, recharge_level_id: 1 },
  },
  // Half of the one offer and half of the other would be one that nobody has made.
  'what a recharge plan costs, and what it credits': {
    page: '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}',
    given: { rechargePlans: [aRechargePlan(plan)] },
    mine: app => app.fill('pages.market.amountReceived', '120'),
    came: ({ rechargePlans }) => Object.assign(rechargePlans[0]!, { recharge_money: 50 }),
    stored: ({ rechargePlans }) => rechargePlans[0],
    both: { recharge_money: 100, recharge_free: 20 },
  },
  'the limit of automatic refunds': {
    page: '/managementItem_15/refundSetting/refundSetting',
    given: { refundLimit: 50 },
    mine: app => app.fill('pages.refund.maxRefundMoney', '30'),
    came: world => (world.refundLimit = 0),
    stored: ({ refundLimit }) => ({ refundLimit }),
    both: { refundLimit: 30 },
  },
}

it.each([
  ['a contact', 'contacts'],
  ['a category', 'categories'],
  ['a tag', 'tags'],
  ['a recharge plan', 'rechargePlans'],
] as const)('%s that the colleague has deleted is gone, and a save does not make it again', async (name, table) => {
  const { page, given, mine } = editors[name]!
  const app = await openApp(page, given)
  const button = name === 'a tag' ? 'common.save' : 'common.confirm'
  await expect.poll(() => app.canTap(button)).toBe(true)
  await mine(app)
  app.world[table] = []
  const before = app.requests().length
  await app.tap(button)
  await app.see('own.request.gone')
  expect([app.world[table], app.requests().length]).toEqual([[], before + 1])
})

it.each(Object.entries(editors))('%s', async (_, { page, given, mine, came, stored, both }) => {
  const app = await openApp(page, structuredClone(given))
  await expect.poll(() => app.canTap('common.confirm') || app.canTap('common.save')).toBe(true)
  await mine(app)
  came(app.world)
  await app.tap(app.shows('common.save') ? 'common.save' : 'common.confirm')
  await expect.poll(() => stored(app.world)).toMatchObject(both)
})
