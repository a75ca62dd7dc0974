import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { drinks } from '../../../../stand-in/records/drinks'
import { aMachine } from '../../../../stand-in/records/machines'
import { materials, pushes } from '../../../../stand-in/records/marketing'
import { createAgain } from '../../../../tests/createAgain'
import { readPush, storedPush } from './pushForm'

const list = 'managementItem_11/productPush/productPush'
const reading = '/nomall/source/advert_picture_list'
const saving = '/nomall/source/advert_picture_create'
type App = Awaited<ReturnType<typeof openApp>>
type Push = NonNullable<Parameters<typeof pushes.make>[0]>

/**
 * The defaults fit `world`: machine 43 is the tea shop, drink 2 its black tea, and picture 3 one
 * of the three materials. Changing an id in one place breaks the tests that rely on the match.
 */
const push = (more: Push = {}) =>
  pushes.make({
    picture_id: 7,
    picture_title: 'Summer',
    picture_first: 4,
    picture_machine_id: 43,
    picture_goods_id: 2,
    picture_source_id: 3,
    ...more,
  })
const drink = (collocation_id: number, collocation_title: string) => drinks.make({ collocation_id, collocation_title })
/**
 * Machine 45 has another type and no drinks. The test that creates a push expects the machine
 * picker to leave it out.
 */
const world = {
  machines: [
    aMachine({ machine_id: 43, machine_title: 'Tea shop', machine_has_type: 5 }),
    aMachine({ machine_id: 44, machine_title: 'Coffee bar', machine_has_type: 8 }),
    aMachine({ machine_id: 45, machine_title: 'Snacks', machine_has_type: 1 }),
  ],
  drinks: { 43: [drink(1, 'Green tea'), drink(2, 'Black tea')], 44: [drink(3, 'Espresso')] },
  materials: [1, 2, 3].map(source_id => materials.make({ source_id })),
}
/**
 * Limits `app.marked` to the drinks, so that other marked items on the page don't count.
 */
const names = /Green tea|Black tea|Espresso/

describe('the list', () => {
  it('loads the pushes of the selected tab, ten a page', async () => {
    // At ten a page, P11 and P12 are on the second page, so scrolling to P12 forces a second
    // request.
    const many = Array.from({ length: 12 }, (_, n) => push({ picture_id: n + 1, picture_title: `P${n + 1}` }))
    const paused = push({
      picture_id: 20,
      picture_state: 4,
      picture_start_date: '2026-06-01',
      picture_end_date: '2026-08-31',
      picture_start_time: '08:00:00',
      picture_end_time: '18:00:00',
    })
    const app = await openApp(list, { pushes: [...many, paused] })
    await app.scrollTo('P12')
    await app.tap('pages.advertisement.paused')
    await app.see('2026-06-01至2026-08-31 · 08:00至18:00')
    // The whole sequence is compared, so loading a tab before it is tapped, or a page twice, would
    // fail here.
    expect(app.requests(reading).map(({ fields: { state, page } }) => [state, page])).toEqual([
      ['1', '1'],
      ['1', '2'],
      ['4', '1'],
    ])
    await app.tap('pages.advertisement.expired')
    await app.see('adPlan.noMore')
    expect(app.sent(reading)).toMatchObject({ state: '3' })
  })

  // The booleans in the table below follow this order. In state 2, for example, a push can be
  // edited, paused and deleted, but not started.
  const actions = ['common.edit', 'pages.advertisement.put', 'pages.advertisement.pause', 'common.delete']
  it.each([
    [1, 'pages.advertisement.notPut', [true, true, false, true]],
    [2, 'pages.advertisement.alreadyPut', [true, false, true, true]],
    [3, 'pages.advertisement.expired', [true, false, false, true]],
    [4, 'pages.advertisement.paused', [true, true, false, true]],
  ] as const)('offers the actions of state %i', async (picture_state, tab, offered) => {
    const app = await openApp(list, { pushes: [push({ picture_state })] })
    await app.tap(tab)
    await app.tap('Summer')
    expect(actions.map(app.canTap)).toEqual(offered)
  })

  it('starts, pauses and deletes a push', async () => {
    const app = await openApp(list, { pushes: [push()] })
    // The push changes state at each step, so it has to be looked up in the tab that lists it
    // whatever its state.
    await app.tap('common.all')
    // The order matters: pausing is offered only once the push has been started, and nothing can
    // follow the deletion.
    for (const [action, status] of [
      ['pages.advertisement.put', '2'],
      ['pages.advertisement.pause', '4'],
      ['common.delete', '-1'],
    ] as const) {
      await app.tap('Summer')
      await app.tap(action)
      if (status === '-1') await app.tap('common.confirm')
      expect(app.sent('/nomall/source/advert_picture_del')).toMatchObject({ picture_id: '7', status })
    }
    await app.see('adPlan.noMore')
  })

  it('offers no actions to a user without the right to the page of ad plans', async () => {
    const app = await openApp(list, { pushes: [push()], ...withRights(1) })
    await app.see('Summer')
    // Neither opening the push nor adding one may be possible: `some` would be true if a single
    // one of them could be tapped.
    expect(['Summer', 'productPush.addProductPush'].some(app.canTap)).toBe(false)
  })
})

/**
 * `setup` is spread last, so a test can replace the machines, the drinks or even the pushes that
 * are set here.
 */
async function edit(stored: Push = {}, setup: Setup & Partial<App['world']> = {}) {
  const app = await openApp(list, { ...world, pushes: [push(stored)], ...setup })
  await app.tap('Summer')
  await app.tap('common.edit')
  return app
}
async function save(app: App) {
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  // Guards against a double submission. It also means that this helper suits only the first save
  // of an app.
  expect(app.requests(saving)).toHaveLength(1)
  return app.sent(saving)
}
/**
 * Without `taps`, this confirms the machine that is already selected. With 'Tea shop' and 'Coffee
 * bar', it deselects machine 43 and then selects 44.
 */
async function pickMachine(app: App, ...taps: string[]) {
  await app.tap('pages.advertisement.putMachine')
  await app.see('Coffee bar')
  for (const title of taps) await app.tap(title)
  await app.tap('common.confirm')
}

describe('a push that is saved unchanged stays the same', () => {
  const asRead = {
    picture_id: '7',
    picture_agent_id: '7',
    picture_title: 'Summer',
    picture_start_date: '0000-00-00',
    picture_end_date: '0000-00-00',
    picture_start_time: '00:00:00',
    picture_end_time: '23:59:59',
    picture_cycle: '7',
    picture_first: '4',
    picture_machine_id: '43',
    picture_goods_id: '2',
    picture_source_id: '3',
  }
  // `sent` is needed only where the request differs from the stored fields, as when a number
  // becomes a string, picture 0 becomes '', or '08:30:00' loses its zero seconds. Seconds other
  // than zero stay: '08:00:15'.
  it.each<[what: string, stored: Push, sent?: object]>([
    ['without limits to its days and times', {}],
    ['with a first and a last day', { picture_start_date: '2026-06-01', picture_end_date: '2026-08-31' }],
    ['with only a last day', { picture_end_date: '2026-08-31' }],
    [
      'with weekday mornings only',
      { picture_start_time: '08:30:00', picture_end_time: '11:00:00', picture_cycle: '1,2,3,4,5' },
      { picture_start_time: '08:30', picture_end_time: '11:00', picture_cycle: '1,2,3,4,5' },
    ],
    [
      'with priority 0, and seconds in its times',
      { picture_first: 0, picture_start_time: '08:00:15' },
      { picture_first: '0', picture_start_time: '08:00:15' },
    ],
    ['without a picture', { picture_source_id: 0 }, { picture_source_id: '' }],
    ['with a picture that has left the library', { picture_source_id: 99 }, { picture_source_id: '99' }],
    ['with a drink that its machine no longer has', { picture_goods_id: 99 }, { picture_goods_id: '99' }],
  ])('%s', async (_, stored, sent = stored) => {
    expect(await save(await edit(stored))).toMatchObject({ ...asRead, ...sent })
  })
})

it('keeps both stored pictures of a push, although the app allows only one', () => {
  // `readPush` makes one picture with the id '3,1' out of this, and `storedPush` joins that single
  // id to '3,1' again. Treating the id as a number would lose a picture.
  const stored = { ...push(), picture_source_id: '3,1', url_path: '' }
  expect(storedPush(readPush(stored, [])).picture_source_id).toBe('3,1')
})

describe('a save after a colleague has moved the push to another machine', () => {
  const moved = { picture_machine_id: 44, picture_goods_id: 3 }
  it("keeps the colleague's machine and drink", async () => {
    const app = await edit()
    await app.see('Black tea')
    await app.fill('productPush.goodsName', 'Autumn')
    // Changes the stored push after the form has read it. The save must then send 44 and 3 for the
    // fields that the user left alone, and the user's own title.
    Object.assign(app.world.pushes[0]!, moved)
    expect(await save(app)).toMatchObject({ picture_machine_id: '44', picture_goods_id: '3', picture_title: 'Autumn' })
  })
  it("keeps the colleague's machine, drink and picture if the user has only confirmed the old ones", async () => {
    const app = await edit()
    // Opens the picker and confirms machine 43 again. Equal values must not count as the user's
    // change, or they would overwrite the colleague's.
    await pickMachine(app)
    await app.tap('common.image')
    await app.tap('确认(1)')
    Object.assign(app.world.pushes[0]!, { ...moved, picture_source_id: 1 })
    expect(await save(app)).toMatchObject({
      picture_machine_id: '44',
      picture_goods_id: '3',
      picture_source_id: '1',
    })
  })
  it("keeps the user's machine and drink if the user has chosen another drink", async () => {
    const app = await edit()
    await app.tap('Black tea')
    await app.tap('Green tea')
    Object.assign(app.world.pushes[0]!, moved)
    // Machine and drink go together. Drink 1 belongs to machine 43, so combining it with the
    // colleague's machine 44 would advertise a drink that this machine doesn't have.
    expect(await save(app)).toMatchObject({ picture_machine_id: '43', picture_goods_id: '1' })
  })
})

describe('the drinks of a push', () => {
  it('are disabled until the selected one is deselected', async () => {
    const app = await edit()
    await app.see('Green tea')
    expect(document.querySelector<HTMLImageElement>('.material img')!.src).toMatch('/pictures/material/3.svg')
    // Only one drink can be chosen, so the others stay disabled until a tap on the selected one
    // frees them.
    expect([app.marked(names), app.canTap('Green tea')]).toEqual([['Black tea'], false])
    await app.tap('Black tea')
    await app.tap('Green tea')
    expect(await save(app)).toMatchObject({ picture_goods_id: '1' })
  })

  it('are selected together if they have the same id', async () => {
    // Two entries, 11 and 12, share the drink id '2', which is also the stored drink of the push.
    // The form keeps only that id, so it can't tell them apart, and one tap selects or deselects
    // both.
    const two = ['Small', 'Large'].map((cate_title, n) => ({ cate_id: 11 + n, cate_title, coll_goods_id: '2' }))
    const app = await edit(
      {},
      {
        replies: {
          '/nomall/source/advert_picture_select': () => ({ state: 1, data: { list: push(), goods: { detail: two } } }),
        },
      },
    )
    await app.see('Large')
    expect(app.marked(/Small|Large/)).toEqual(['Small', 'Large'])
    await app.tap('Large')
    expect(app.marked()).toEqual([])
    await app.tap('Large')
    expect(app.marked(/Small|Large/)).toEqual(['Small', 'Large'])
  })

  it('lose the selection when the machine changes', async () => {
    const app = await edit()
    // Confirming the same machine must keep the drink; only the real change below drops it.
    await pickMachine(app)
    await app.see('Black tea')
    expect(app.marked(names)).toEqual(['Black tea'])
    await pickMachine(app, 'Tea shop', 'Coffee bar')
    await app.see('Espresso')
    expect(app.marked(names)).toEqual([])
    await app.tap('common.confirm')
    await app.see('Please choose a drink')
    // The request goes out with an empty drink, so the message comes in reply to it and not from a
    // check that holds the save back.
    expect(app.sent(saving)).toMatchObject({ picture_machine_id: '44', picture_goods_id: '' })
    const fault = () => document.querySelector('.page:not(.under) .form-fault')?.textContent
    expect(fault()).toBe('Please choose a drink') // stays until a drink is selected
    await app.tap('Espresso')
    expect(fault()).toBeUndefined()
  })

  it('can be reloaded if the machine refuses to list them', async () => {
    // The reply reads this at each request, so switching it below lets the retry succeed.
    let isOff = true
    const app = await edit(
      {},
      {
        replies: {
          '/dev': () =>
            isOff
              ? { state: 0, msg: '设备离线' }
              : { state: 1, data: { detail: [{ cate_title: 'Mocha', coll_goods_id: 5 }] } },
        },
      },
    )
    await pickMachine(app, 'Tea shop', 'Coffee bar')
    await app.see('设备离线')
    isOff = false
    await app.tap('own.list.retry')
    await app.see('Mocha')
  })
})

it("creates a push, and shows the server's message if something is missing", async () => {
  // Priorities 1 and 2 are passed in `first`, and the new push is expected to be saved with 3.
  const app = await openApp('/managementItem_11/productPush/productPushDetail?first=1,2', world)
  await app.tap('common.confirm')
  await app.see('Please enter a name')
  await app.fill('productPush.goodsName', 'Autumn')
  await app.tap('pages.advertisement.putMachine')
  await app.see('Coffee bar')
  expect(app.shows('Snacks')).toBe(false)
  await app.tap('Coffee bar')
  await app.tap('common.confirm')
  await app.tap('Espresso')
  expect(app.shows('Coffee bar')).toBe(true)
  await app.tap('common.image')
  await app.tap('图片2')
  await app.tap('确认(1)')
  await app.see('1个素材')
  await createAgain(saving)
  await app.see('tips.operateSuccess')
  // An empty `picture_id` marks a new push; the edited ones above send '7'.
  expect(app.sent(saving)).toMatchObject({
    picture_id: '',
    picture_title: 'Autumn',
    picture_cycle: '7',
    picture_first: '3',
    picture_machine_id: '44',
    picture_goods_id: '3',
    picture_source_id: '2',
  })
})

describe('a push', () => {
  it('can run from 00:00 to 00:00, and on no weekday', async () => {
    const app = await edit({ picture_start_time: '00:00:00', picture_end_time: '00:00:00' })
    // The push starts with the cycle '7', and this one tap clears it to ''. An empty cycle has to
    // be sent as it is, not replaced by a default.
    await app.tap('pages.advertisement.allWeek')
    expect(await save(app)).toMatchObject({
      picture_start_time: '00:00',
      picture_end_time: '00:00',
      picture_cycle: '',
    })
  })
  it('can run past midnight', async () => {
    const app = await edit({ picture_start_time: '22:00:00', picture_end_time: '02:00:00' })
    // An end before the start is valid and must be neither swapped nor refused.
    expect(await save(app)).toMatchObject({ picture_start_time: '22:00', picture_end_time: '02:00' })
  })
})

it("can't save a push that failed to load", async () => {
  const app = await openApp('/managementItem_11/productPush/productPushDetail?picture_id=99')
  await app.see('own.list.retry')
  // With no button to confirm, the blank fields of a form that was never filled can't be saved
  // over the stored push.
  expect(app.shows('common.confirm')).toBe(false)
})
