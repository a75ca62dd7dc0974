// Two people have one record open. Each of its fields is changed in turn while a colleague changes all the others: both changes
// stand. A save fails, and everything is changed back: what goes out then is what the page shows, whatever the colleague has done.
import { beforeAll, describe, expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { withRights } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import { picked } from '@/domain/records'
import type { PagePath } from '@/navigation/pages'
import { roles, subAccounts } from '../stand-in/records/administration'
import { drinks, plans } from '../stand-in/records/drinks'
import { aCategory, aGoods, aTag } from '../stand-in/records/goods'
import { aLane } from '../stand-in/records/lanes'
import { aContact, aMachine } from '../stand-in/records/machines'
import { aCoupon, activities, adverts, materials, pushes } from '../stand-in/records/marketing'
import { aLevel, aMember, aRechargePlan } from '../stand-in/records/members'
import { templates } from '../stand-in/records/templates'
import type { World } from '../stand-in/world'
import { openEditor, type Editing } from './editor'

/**
 * What a case adds to `Editing`. The suite below takes these fields out and hands the rest to
 * `openEditor`, including records such as `roles` or `coupons`. `renews`, `stays` and `canGo`
 * decide which tests a case gets.
 */
interface TwoPeople extends Editing {
  page: PagePath
  /** Names of controls that are one field: half of what each of them wants would be what nobody wants. */
  together?: readonly RegExp[]
  /** False, where a save goes by what was read when the page was shown: who saves later decides. */
  renews?: boolean
  /** It stays open after a save. */
  stays?: boolean
  /** A colleague can delete it. */
  canGo?: boolean
}

const [front, back] = ['/pictures/papers/front.svg', '/pictures/papers/back.svg'] as const
/**
 * There are two machines, and two coupons below, so that a choice can move: the records start with
 * M43 and C1, and `elsewhere` names M44 and C2 for the change.
 */
const machines = [43, 44].map(machine_id =>
  aMachine({ machine_id, machine_title: `M${machine_id}`, machine_has_type: 5 }),
)
const coupons = [1, 2].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` }))
const levels = [aLevel({ level_id: 4, level_name: 'Silver' }), aLevel({ level_id: 5, level_name: 'Gold' })]
const pictures = [1, 2].map(source_id => materials.make({ source_id }))

/** From when to when something runs. Of the weekdays, two can be changed, and one stays. */
const spans = [/日期段|有效期/, /时间段/]
/**
 * Used in `except`, this leaves out the whole week and 周三 to 周日, so that 周一 and 周二 are the days to
 * be changed. With a cycle of '1,3' one day stays selected whatever happens to those two.
 */
const otherDays = /整周|周[三四五六日]/
/**
 * The activity refers to machine 43 and coupon 1, so the lists that hold them have to come along.
 * `more` is spread last and can replace the defaults.
 */
const activity = (more: Parameters<typeof activities.make>[0]): Partial<World> => ({
  machines,
  coupons,
  activities: [
    activities.make({ active_id: 7, active_title: 'Summer', active_machine_id: '43', coupon_id: '1', ...more }),
  ],
})
const tea = (collocation_id: number) => drinks.make({ collocation_id, collocation_title: 'Tea' })
const lane = (name: string) => ({ channel_id: name, channel_id_show: name, channel_style: 1, channel_capacity: 5 })
/**
 * This goes into the page's address as JSON. Its machine 7 and name '01' must match the machine
 * and the lane that the case puts into the world.
 */
const weighingLane = {
  machine_id: 7,
  machine_dev: 1,
  channel_device_type: 6,
  channel_name: '01',
  new_channel_name: '01',
}
/**
 * The four prices differ (2, 4, 6 and 9), so one that is saved in the place of another shows.
 */
const priced = {
  goods_id: 71,
  goods_master_id: 1,
  goods_title: 'Tea',
  goods_cost_price: 2,
  goods_price: 9,
  goods_promotion_price: 6,
  goods_member_price: 4,
}
const template = { temp_id: 11, temp_name: 'Two', temp_channel_new: [lane('01'), lane('02')] }

/**
 * Each entry becomes a suite that is named by its key. An id in `page` has to match the record
 * given beside it, such as role 11 or coupon 1. Cases without records of their own, such as the
 * licences, use what the world holds anyway.
 */
const editors: Record<string, TwoPeople> = {
  'a role': {
    canGo: true,
    page: '/managementItem_21/roleDetail/roleDetail?role={"id":11}',
    ...withRights(1, 2, 3, 91, 92, 93, 140),
    roles: [roles.make({ id: 11, title: 'Cook', rule_id: '1,2' })],
  },
  'an account': {
    canGo: true,
    page: '/managementItem_21/accountNumDetail/accountNumDetail?id=1',
    roles: [11, 12].map(id => roles.make({ id, title: `Role ${id}` })),
    subAccounts: [subAccounts.make({ id: 1, nickname: 'Ann', mobile: '136000', avatar: front, role_id: 11 })],
  },
  'a contact': {
    page: '/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":4}',
    canGo: true,
    contacts: [
      aContact({
        customer_id: 4,
        customer_title: 'Day',
        customer_mobile: '139',
        customer_pic: front,
        customer_qr: back,
      }),
    ],
  },
  'who is notified': {
    page: '/managementItem_14/messageSettings/messageSettings',
    // Who gets another name and number is somebody else. The first kinds stand for all.
    except: [/手机号码/, /(姓名|邮箱) [2-9]/, /推送 [4-9]/],
    button: 'common.save',
    says: 'tips.setSuccess',
    stays: true,
  },
  'the licences': { page: '/profile/license/changeLicense', says: 'tips.changeSuccess' },
  'a category': {
    page: '/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}',
    canGo: true,
    categories: [aCategory({ cate_id: 1, cate_title: 'Tea', cate_img: front })],
  },
  'a tag': {
    page: '/managementItem_3/goodsTagDetail/goodsTagDetail?tag={"label_id":5}',
    canGo: true,
    button: 'common.save',
    tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,0.5' })],
  },
  'a goods': {
    canGo: true,
    page: '/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    says: 'tips.changeSuccess',
    except: ['pages.goods.goodsDetail'],
    goods: [
      aGoods({
        master_id: 1,
        master_cost_price: 5,
        master_price: 50,
        master_promotion_price: 30,
        master_member_price: 10,
      }),
    ],
  },
  "a machine's information": {
    page: '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=102&machine_type=2',
    says: 'tips.changeSuccess',
    except: ['pages.machine.location'],
  },
  "a machine's parameters": {
    page: '/managementItem_2/paraMessage/paraMessage?machine_message={"machine_code":"860921043","machine_type":1}',
    says: 'tips.setSuccess',
  },
  "a machine's game": {
    page: '/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=43',
    says: 'tips.setSuccess',
    together: [/保底|概率/],
  },
  'a lane template': {
    canGo: true,
    page: '/managementItem_5/formworkDetail/formworkDetail?type=1&formwork_id=11',
    except: ['B 柜', /货道号|通道号/], // what is ticked is not stored
    templates: [templates.make(template)],
  },
  "a weighing cabinet's template": {
    canGo: true,
    page: '/managementItem_5/formworkDetail/weighFormwork?formwork_id=11',
    except: ['pages.machine.doorLock', /号 1$/, /^03号/], // who sets a tray that is no longer there hears so
    templates: [templates.make({ ...template, temp_type_id: 6, temp_a_door_lock: 1, temp_a_stock_num: 2 })],
  },
  'a lane of a weighing cabinet': {
    page: `/managementItem_5/channelDetail/channelDetail?channel_goods=${JSON.stringify(weighingLane)}`,
    renews: false,
    says: 'tips.setSuccess',
    except: ['own.ask.changeStock', 'own.ask.changeCapacity', 'pages.goods.discountRate'],
    machines: [aMachine({ machine_id: 7, machine_has_type: 6, machine_has_dev: 1 })],
    goods: [aGoods({ master_id: 1, master_title: 'Tea' })],
    lanes: { 7: [aLane({ channel_id: 7001, channel_name: '01', channel_name_show: '01', ...priced })] },
  },
  'a drink of a plan': {
    page: `/managementItem_20/channelDetail/coffeeColDetail?id=50005000&recipe_id=5&col_dev=${allMachineDev.coffeeI}&col_type=8`,
    renews: false,
    except: [
      ...['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'],
      'pages.goods.discountRate', // follows from the prices once more
      'pages.goods.membershipPrice', // once there is one, there is always one
    ],
    plans: [plans.make({ co_id: 5, co_dev: allMachineDev.coffeeI, co_type: 8, agent_id: 7 })],
  },
  'a promotion': {
    canGo: true,
    page: '/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=7',
    ...activity({
      active_first: 4,
      active_goods_id: '2',
      active_discount: 8,
      active_cycle: '1,3',
      active_spot_start: '08:00',
      active_spot_end: '20:00',
    }),
    says: 'tips.addSuccess',
    together: [...spans, /门槛|优惠方式|打 折|半价/, /参与/],
    except: ['pages.market.activityTarget', /件半价/, otherDays],
    elsewhere: { 'pages.market.activityMachine': ['M44'], 'pages.market.activityGoods': ['Fresh milk'] },
  },
  'a gift after a purchase': {
    canGo: true,
    page: '/managementItem_12/payGift/payGiftDetail?active_id=7',
    ...activity({ type: 3 }),
    button: 'common.save',
    together: [...spans, /门槛/, /参与次数/],
    elsewhere: { 'pages.market.activityMachine': ['M44'], 'own.newUserGiftDetail.giftCoupon': ['C2'] },
  },
  'a coupon': {
    canGo: true,
    page: '/managementItem_12/couponAdd/couponAdd?coupon_id=1',
    coupons,
    button: 'common.save',
    says: 'tips.setSuccess',
    together: [/每人限领/],
    except: ['pages.market.addNum'], // begins anew each time
  },
  'an ad': {
    canGo: true,
    page: '/managementItem_11/adDetail/adDetail?advert_id=7',
    machines,
    materials: pictures,
    adverts: [
      adverts.make({
        advert_id: 7,
        advert_first: 4,
        advert_title: 'Summer',
        machine_id: '43',
        source_id: '1',
        advert_cycle: '1,3',
        advert_start_time: '08:00',
        advert_end_time: '20:00',
      }),
    ],
    together: spans,
    except: ['pages.advertisement.materialsType', otherDays],
    elsewhere: { 'pages.advertisement.putMachine': ['M44'], 'pages.advertisement.material': ['图片2'] },
  },
  'a push': {
    canGo: true,
    page: '/managementItem_11/productPush/productPushDetail?picture_id=7',
    machines,
    materials: pictures,
    drinks: { 43: [tea(1)], 44: [tea(2)] },
    pushes: [
      pushes.make({
        picture_id: 7,
        picture_first: 4,
        picture_title: 'Summer',
        picture_machine_id: 43,
        picture_goods_id: 1,
        picture_source_id: 1,
        picture_cycle: '1,3',
        picture_start_time: '08:00',
        picture_end_time: '20:00',
      }),
    ],
    together: spans,
    except: [otherDays],
    elsewhere: { 'pages.advertisement.putMachine': ['M43', 'M44'], 'common.image': ['图片1', '图片2'] },
    // After a change of machine there may be no drink selected. The tap is made only then, because
    // tapping a selected drink would take it away again.
    needs: async app => void (app.marked(/Tea/).length || (await app.tap('Tea'))), // another machine has its own
  },
  'a recharge plan': {
    page: '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}',
    canGo: true,
    levels,
    coupons,
    rechargePlans: [
      aRechargePlan({
        recharge_id: 7,
        recharge_title: 'Summer',
        recharge_money: 100,
        recharge_free: 10,
        recharge_coupon_id: '1',
      }),
    ],
    together: [/金额/, /会员/],
    elsewhere: { 'pages.refund.selectCoupon': ['C2'] },
  },
  'what referrals bring': { page: '/managementItem_7/promotion/set', says: 'tips.setSuccess' },
  'the level of a member': {
    page: '/managementItem_7/userDetail/vipDetail?user_id=5002',
    levels,
    members: [aMember({ user_id: 5002, level_id: 4 })],
    says: 'tips.changeSuccess',
    together: [/有效/],
    except: ['own.vipDetail.reason'],
    // The reason is exempt from the changes above and gets a fixed text here instead.
    needs: app => app.fill('own.vipDetail.reason', 'Birthday'),
  },
  'the limit of automatic refunds': {
    page: '/managementItem_15/refundSetting/refundSetting',
    refundLimit: 50,
    says: 'tips.setSuccess',
    stays: true,
    together: [/退款/],
  },
}

beforeAll(() => screen.viewport(390, 2000)) // a list draws only the rows that show

/** An editor with what it shows of a record before and after every control was changed. */
async function openForTwo(page: PagePath, editing: Editing) {
  const editor = await openEditor(page, editing)
  const { app, shown, changeAll, send, save, reopen } = editor
  // A copy of the requests made while the page opened, so that those of the changes and the save
  // below don't get in.
  const asked = [...app.requests()]
  // The world is cloned because later saves alter it in place, and a mere reference would change
  // along with it.
  const look = async () => ({ stored: structuredClone(app.world), shows: await shown() })
  // The snapshot is cloned once more on its way back, so it can be restored many times. `nextId`
  // keeps its present value: if it was 100 in the snapshot and is 103 now, it stays 103, and ids
  // given out since then aren't given out again.
  const store = (stored: World) => Object.assign(app.world, structuredClone(stored), { nextId: app.world.nextId })
  async function open({ stored }: { stored: World }) {
    store(stored)
    await reopen()
  }

  const first = { stored: structuredClone(app.world) }
  await changeAll()
  // Whatever comes after this count belongs to the save. Its last request is taken for the one
  // that stores, and those before it for what it reads: of a reading and a storing request,
  // `reads` keeps the first. An editor whose save reads nothing leaves `reads` empty, and `record`
  // is then the last request of the opening.
  const earlier = app.requests().length
  await save()
  const reads = app.requests().slice(earlier)
  const sent = reads.pop()!
  // The record is what the page has read last, by itself and for the save; what went out may have the same path.
  const record = asked.findLast(({ path }) => path === reads.at(-1)?.path) ?? asked.at(-1)!
  // This describes the storing request by a field that the reading one lacks. If reading sends
  // `id` and storing sends `id` and `title`, the choice falls on `title`, and `/^/` accepts
  // whatever value it has. Thus `hold` can tell the two apart even if they share a path.
  const change = [sent.path, { [Object.keys(sent.fields).find(name => !(name in record.fields))!]: /^/ }] as const
  // What the page shows is taken after it was opened anew, so `after` holds what was really stored
  // and read back, not just what was typed.
  await reopen()
  const after = await look()
  // This order leaves the page open on the original record, with the world restored to match. The
  // first test below starts from that state without opening the page itself.
  await open(first)
  const before = await look()

  /** Saves, and lets `fail` decide what becomes of that. */
  async function saveInVain(fail: (held: ReturnType<typeof app.hold>) => void) {
    // The hold must stand before the save is sent, or the request would slip through. `fail` then
    // loses or refuses it.
    const held = app.hold(...change)
    await send()
    fail(held)
    await app.settled()
    // A failure may bring up a dialog, which has to be closed before the test goes on. The
    // button's surroundings are checked because editors have a button of the same name on the page
    // itself, and tapping that one would save again.
    if (app.element('common.confirm')?.closest('.dialog')) await app.tap('common.confirm')
  }
  return {
    ...editor,
    before,
    after,
    store,
    open,
    saveInVain,
    /** Holds back what the page reads next. */
    holdReading: () => app.hold(record.path, record.fields),
    /** Whatever a save reads next is no longer there. */
    deleteRecord() {
      // The answers are prepared before the save asks. Each reports success but carries an empty
      // object instead of the record.
      for (const { path, fields } of reads) app.hold(path, fields).reply({ state: 1, data: {} })
    },
    async savesWhatItShows() {
      // What the page shows is noted before the save and compared after a fresh reading, so a
      // value that didn't reach the world, or that the save took from the colleague, makes the two
      // differ.
      const chosen = await shown()
      await save()
      await reopen()
      expect(await shown()).toEqual(chosen)
    },
  }
}

describe.each(Object.entries(editors))('%s', (_, { page, together = [], renews = true, stays, canGo, ...editing }) => {
  // The tests of a suite share one editor, which the first of them opens. The promise itself is
  // kept, so a failed opening fails the later ones too. As the state is shared, the other tests
  // begin with `open(before)`.
  let opened: ReturnType<typeof openForTwo> | undefined
  const story = () => (opened ??= openForTwo(page, editing))

  if (renews)
    it('holds the changes of both', async () => {
      const { shown, change, save, reopen, store, open, before, after } = await story()
      // Two names are one field if a single pattern of `together` matches both.
      const areOne = (...names: string[]) => together.some(part => names.every(name => part.test(name)))
      // `here` is the state that the page starts a turn from, `there` the one that the colleague
      // will bring about. They swap after each turn, so the outcome of one turn serves as the
      // start of the next and the page needn't be reset.
      let [here, there] = [before, after]
      let { shows } = here
      for (const field of Object.keys({ ...there.shows, ...here.shows })) {
        // Some controls exist in one of the two states only, for instance because another choice
        // reveals them. If this field is missing, the state that has it becomes `here` and is
        // opened afresh.
        if (!(field in shows && field in here.shows)) {
          if (!(field in here.shows)) [here, there] = [there, here]
          await open(here)
        }
        // Everything is as it was here, but for this field, which is as the colleague will leave it.
        store(here.stored)
        // The field is changed twice. Say that two fields are 1 and 1 here, and 2 and 2 with the
        // colleague. This first save makes them 2 and 1, and the second change puts the first
        // field back to 1. The colleague's record then comes in with 2 and 2, and the save must
        // end with 1 and 2. So the user's value differs from the colleague's, and a lost change
        // can't go unnoticed.
        await change(field)
        await save()
        await reopen()

        const known = await shown()
        await change(field)
        // A change can affect other controls as well. What differs from before counts as the
        // user's own, and so do the controls that form one field with the changed one, even if
        // their values stayed the same.
        const mine = Object.entries(await shown()).filter(
          ([name, value]) => value !== known[name] || areOne(name, field),
        )
        // The expected result is the colleague's state with the user's own part laid over it.
        const both = { ...there.shows, ...Object.fromEntries(mine) }
        // The colleague's save is played by replacing the world while the page is open. The page
        // still shows what it read earlier and learns of this only through its own save.
        store(there.stored)
        await save()
        await reopen()
        shows = await shown()
        // The comparison is limited to the controls that show now, since the mixed state may hide
        // some that `both` contains. The field's name is the message of a failure.
        expect(shows, field).toMatchObject(picked(both, Object.keys(shows)))
        ;[here, there] = [there, here]
      }
    })

  it('keeps what was changed when a save fails, and what is changed back then', async () => {
    const { shown, changeAll, putBack, store, open, saveInVain, savesWhatItShows, before, after } = await story()
    await open(before)
    await changeAll()
    const chosen = await shown()
    // A lost connection leaves open whether the save arrived, while the refusal further down is a
    // clear answer. The input must survive both.
    await saveInVain(({ lose }) => lose())
    expect(await shown(), 'the connection was lost').toEqual(chosen)
    await saveInVain(({ reply }) => reply({ state: 0, msg: 'No' }))
    expect(await shown(), 'it was refused').toEqual(chosen)
    await putBack(before.shows)
    // The fields are back at what the page read first, so compared with that reading nothing has
    // changed. The world holds the other values, though. A save that sent just the differences
    // from the first reading would leave those standing, and the page would show something else
    // after it is reopened.
    store(after.stored) // the colleague wants what was refused
    await savesWhatItShows()
  })

  it('keeps what is changed back while it reads what became of a save', async () => {
    const { changeAll, putBack, store, open, saveInVain, holdReading, savesWhatItShows, before, after } = await story()
    await open(before)
    await changeAll()
    let reading!: ReturnType<typeof holdReading>
    await saveInVain(({ lose }) => {
      // The reading is held before the connection is lost, because the loss is what makes the page
      // read the record again. In the other order that reading could be through before the fields
      // are put back.
      reading = holdReading()
      lose()
    })
    await putBack(before.shows)
    store(after.stored)
    // The answer arrives when the user has already put the fields back, and it must not overwrite
    // them.
    reading.reply()
    await savesWhatItShows()
  })

  if (stays)
    it('keeps what is changed back after a save', async () => {
      const { changeAll, putBack, save, open, savesWhatItShows, before } = await story()
      await open(before)
      await changeAll()
      await save()
      // The page isn't opened again in between, so it has to take the saved values as its new
      // starting point. If it still compared with its first reading, the values put back would
      // look unchanged and wouldn't be sent.
      await putBack(before.shows)
      await savesWhatItShows()
    })

  if (canGo)
    it('is not made again by a save once a colleague has deleted it', async () => {
      const { app, send, open, deleteRecord, before } = await story()
      await open(before)
      // This must follow `open`, whose own reading would otherwise get the empty answer meant for
      // the save.
      deleteRecord()
      await send()
      await app.see('own.request.gone')
      // `nextId` is set to 0 on both sides because `store` lets it run on. The rest of the world
      // must equal the snapshot, so a record that was made anew or altered would show.
      expect({ ...app.world, nextId: 0 }).toEqual({ ...before.stored, nextId: 0 })
    })
})
