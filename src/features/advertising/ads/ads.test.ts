import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { adverts, materials } from '../../../../stand-in/records/marketing'
import { createAgain } from '../../../../tests/createAgain'
import { adFaults, blankAd, styles, withStyle, type AdForm, type Content } from './adForm'
import { adKinds } from './adKind'

const plans = 'managementItem_11/advertisingPlan/advertisingPlan'
const photos = 'managementItem_11/advertisingPhoto/advertisingPhoto'
const saving = '/nomall/source/advert_create'
const library = '/nomall/source/index'
type App = Awaited<ReturnType<typeof openApp>>

type Ad = NonNullable<Parameters<typeof adverts.make>[0]>
const ad = (more: Ad = {}) =>
  adverts.make({
    advert_id: 7,
    advert_title: 'Summer',
    advert_first: 4,
    machine_id: '43,99999',
    source_id: '3,1',
    ...more,
  })
const pictures = [1, 2, 3].map(source_id => materials.make({ source_id }))
const videos = [16, 17].map(source_id => materials.make({ source_id, source_type: 2 }))
const world = {
  materials: [...pictures, ...videos],
  machines: [43, 44].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}` })),
}

describe('the list', () => {
  // `advert_state`: 2 running, 3 expired, 4 paused. `advert_style` 2: videos. `advert_type` 1: a photo ad, not a plan.
  const many = [
    ad({ advert_state: 2 }),
    ad({
      advert_id: 8,
      advert_title: 'Winter',
      advert_state: 4,
      advert_style: 2,
      source_id: '16,17,18',
      advert_start_date: '2026-12-01',
      advert_end_date: '2027-02-28',
      advert_start_time: '08:00:00',
      advert_end_time: '18:00:00',
    }),
    ad({ advert_id: 9, advert_title: 'Old', advert_state: 3 }),
    ad({ advert_id: 10, advert_title: 'Poster', advert_type: 1, advert_state: 2 }),
  ]
  const names = /Summer|Winter|Old|Poster/

  it('filters plans by state and style, and searches all of them by name', async () => {
    const app = await openApp(plans, { adverts: many, language: 'en' })
    await app.see('Video · Machines (2) · Materials (3) · Priority 4 2026-12-01 to 2027-02-28 · 08:00 to 18:00')
    expect(app.rows(names)).toHaveLength(3)
    await app.tap('pages.advertisement.video')
    await app.tap('pages.advertisement.alreadyPut')
    expect(app.rows(names)).toEqual([])
    await app.tap('pages.advertisement.paused')
    expect(app.rows(names)).toHaveLength(1)
    await app.fill('pages.advertisement.nameTip', 'old')
    await app.press('Enter')
    expect(app.rows(/Old/)).toHaveLength(1)
    expect(app.rows(names)).toHaveLength(1)
  })

  it.each([
    [plans, 'Summer', 'pages.advertisement.pause', 4],
    [plans, 'Winter', 'pages.advertisement.put', 2],
    [photos, 'Poster', 'pages.advertisement.pause', 4],
  ] as const)('starts or pauses an ad: in %s, "%s" with "%s"', async (list, name, action, state) => {
    const app = await openApp(list, { adverts: many })
    await app.tap(name)
    await app.tap(action)
    await app.see('tips.operateSuccess')
    expect(app.world.adverts.find(({ advert_title }) => advert_title === name)).toMatchObject({ advert_state: state })
    expect(app.requests('/nomall/source/advert_list')).toHaveLength(2)
  })

  it('deletes a photo ad after a confirmation', async () => {
    const app = await openApp(photos, { adverts: many })
    await app.tap('Poster')
    await app.tap('common.delete')
    await app.tap('common.confirm')
    await app.see('tips.noData')
    expect(app.world.adverts).toHaveLength(3)
  })

  const actions = ['common.edit', 'pages.advertisement.pause', 'common.delete']
  // The rights: 48 to see the pages, 50 to add plans, 51 to edit them, 52 to delete them.
  it.each([
    ['plans can be paused by everybody who sees them', plans, 'Summer', [48], [false, true, false, false]],
    ['other actions need their own rights', plans, 'Summer', [48, 51], [true, true, false, false]],
    ["an expired plan can't be paused", plans, 'Old', [48, 50, 52], [false, false, true, true]],
    ['photo ads have no rights of their own', photos, 'Poster', [48], [true, true, true, true]],
  ] as const)('%s', async (_, list, name, rights, offered) => {
    const app = await openApp(list, { adverts: many, ...withRights(...rights) })
    await app.tap(name)
    const add = list === plans ? 'pages.advertisement.addNewAds' : 'adPhoto.addAdPhoto'
    expect([...actions, add].map(app.canTap)).toEqual(offered)
  })

  it.each([plans, photos] as const)('offers no actions in %s to a user without the right to the page', async list => {
    const app = await openApp(list, { adverts: many, ...withRights(1) })
    await app.see(list === plans ? 'Summer' : 'Poster')
    expect(['Summer', 'Poster', 'adPhoto.addAdPhoto', 'pages.advertisement.addNewAds'].some(app.canTap)).toBe(false)
  })
})

async function edit(stored: Ad = {}, setup: Setup & Partial<App['world']> = {}) {
  const app = await openApp(stored.advert_type ? photos : plans, { ...world, adverts: [ad(stored)], ...setup })
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.see('adPlanDetail.selectedMaterial')
  await app.settled()
  return app
}
async function save(app: App) {
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.requests(saving)).toHaveLength(1)
  return app.sent(saving)
}

describe('an unchanged ad is saved', () => {
  const asRead = {
    advert_id: '7',
    advert_agent_id: '7',
    advert_title: 'Summer',
    advert_style: '1',
    advert_banner_time: '5',
    advert_site: '1',
    advert_start_date: '0000-00-00',
    advert_end_date: '0000-00-00',
    advert_start_time: '00:00:00',
    advert_end_time: '23:59:59',
    advert_cycle: '7',
    advert_first: '4',
    advert_machine_id: '43,99999',
    advert_source_id: '1,3',
    advert_type: '0',
  }
  const photo = { advert_type: 1, advert_site: 4 }
  it.each<[what: string, stored: Ad, sent?: object]>([
    ['as a plan, with its pictures in the order of the library', {}],
    ['without pictures that have left the library', { source_id: '2,99' }, { advert_source_id: '2' }],
    ['even if no picture is left', { source_id: '98,99' }, { advert_source_id: '' }],
    ['with a first and a last day', { advert_start_date: '2026-06-01', advert_end_date: '2026-08-31' }],
    ['with only a last day', { advert_end_date: '2026-08-31' }],
    [
      'with weekday mornings only',
      { advert_start_time: '08:30:00', advert_end_time: '11:00:00', advert_cycle: '1,2,3,4,5' },
      { advert_start_time: '08:30', advert_end_time: '11:00', advert_cycle: '1,2,3,4,5' },
    ],
    ['with a place in the mini-program, and a fractional interval', { advert_site: 4, advert_banner_time: 2.125 }],
    [
      'as a video',
      { advert_style: 2, advert_banner_time: 0, advert_site: 3, source_id: '17' },
      { advert_source_id: '17', advert_style: 2, advert_banner_time: 0, advert_site: 3 },
    ],
    ['with priority 0, and no place yet', { advert_first: 0, advert_site: 0 }],
    [
      'with seconds in its times, and with Monday beside "every day"',
      { advert_start_time: '08:30:15', advert_cycle: '7,1' },
    ],
    ['with an unknown style', { advert_style: 3 }, { advert_style: 3, advert_source_id: '1,3' }],
    [
      'as a photo ad, with all its pictures in their stored order',
      { ...photo, source_id: '3,99,1' },
      { ...photo, advert_source_id: '3,99,1' },
    ],
    [
      'as a photo ad, without an interval',
      { ...photo, advert_banner_time: 0 },
      { ...photo, advert_banner_time: 0, advert_source_id: '3,1' },
    ],
    ['with an unknown place', { ...photo, advert_site: 9 }, { ...photo, advert_site: 9, advert_source_id: '3,1' }],
  ])('%s', async (_, stored, more: object = stored) => {
    const texts = Object.entries(more).map(([name, value]) => [name, String(value)])
    expect(await save(await edit(stored))).toMatchObject({ ...asRead, ...Object.fromEntries(texts) })
  })

  it('with its pictures unchanged if the library is empty', async () => {
    expect(await save(await edit({ source_id: '3,99' }, { materials: [] }))).toMatchObject({ advert_source_id: '3,99' })
  })

  it('with its pictures unchanged if the library fails to load', async () => {
    let isDown = true
    const app = await edit(
      { source_id: '3,99' },
      { replies: { [library]: () => (isDown ? { state: 0 } : { state: 1, data: { list: pictures } }) } },
    )
    await app.see('tips.loadFail')
    expect(await save(app)).toMatchObject({ advert_source_id: '3,99' })
    isDown = false
    await app.tap('Summer')
    await app.tap('common.edit')
    await app.see('1个素材')
  })
})

it('creates an ad, and removes its pictures when the user switches it to videos', async () => {
  const app = await openApp(plans, {
    ...world,
    adverts: [ad({ advert_first: 1 }), ad({ advert_id: 8, advert_first: 2 })],
  })
  await app.tap('pages.advertisement.addNewAds')
  await app.fill('pages.advertisement.name', 'Autumn')
  await app.see('pages.advertisement.placeTypeStandby')
  await app.tap('pages.advertisement.putMachine')
  await app.tap('M44')
  await app.tap('common.confirm')
  await app.tap('pages.advertisement.material')
  await app.tap('图片1')
  await app.tap('图片3')
  await app.tap('确认(2)')
  await app.see('2个素材')
  await app.fill('pages.advertisement.pictureCarouselInterval', '1.2.3')
  await app.tap('common.confirm')
  await app.see('pages.advertisement.pictureCarouselIntervalTip')
  await app.fill('pages.advertisement.pictureCarouselInterval', '2.5')
  app.hold(saving).reply({ state: 0, msg: '验证失败：优先级重复' })
  await app.tap('common.confirm')
  await app.see('pages.market.sequenceTip')
  expect(app.sent(saving)).toMatchObject({
    advert_id: '0',
    advert_title: 'Autumn',
    advert_banner_time: '2.5',
    advert_site: '1',
    advert_first: '3',
    advert_machine_id: '44',
    advert_source_id: '1,3',
  })

  await app.tap('pages.advertisement.materialsType')
  await app.tap('pages.advertisement.video')
  await app.tap('common.confirm')
  await app.see('0个素材')
  await app.tap('pages.advertisement.putLoaction')
  expect(app.shows('pages.advertisement.placeTypeAppletHomePage')).toBe(false) // the mini-program shows no videos
  await app.tap('pages.advertisement.placeTypeAppMake')
  await app.tap('common.confirm')
  await app.tap('pages.advertisement.material')
  await app.tap('视频2')
  await app.tap('确认(1)')
  await createAgain(saving)
  await app.at(plans)
  expect(app.sent(saving)).toMatchObject({
    advert_style: '2',
    advert_banner_time: '0',
    advert_site: '3',
    advert_source_id: '17',
  })
  await app.see('Autumn')
})

it.each([
  [{}, '机器已停用'],
  [{ advert_type: 1, advert_site: 4 }, 'tips.operateError'], // a photo ad doesn't show the server's reason
] as const)('reports a refusal of the ad %j as "%s"', async (stored, said) => {
  const app = await edit(stored)
  app.hold(saving).reply({ state: 0, msg: '机器已停用' })
  await app.tap('common.confirm')
  await app.see(said)
})

describe('while a colleague changes the same ad', () => {
  it('merges both changes', async () => {
    const app = await edit({ machine_id: '43,44', source_id: '3,1' })
    await app.fill('pages.advertisement.pictureCarouselInterval', '7')
    await app.tap('pages.advertisement.material')
    await app.tap('确认(2)') // without a change
    const added = materials.make({ source_id: 9 })
    Object.assign(app.world.adverts[0]!, { advert_title: 'Winter', machine_id: '44', source_id: '2,9' })
    const late = app.hold(library)
    await app.tap('common.confirm')
    late.reply({ state: 1, data: { list: [...pictures, added] } })
    await app.see('tips.operateSuccess')
    expect(app.sent(saving)).toMatchObject({
      advert_title: 'Winter',
      advert_banner_time: '7',
      advert_machine_id: '44',
      advert_source_id: '2,9',
    })
  })

  it("doesn't restore a picture that the colleague removes while the user adds another", async () => {
    const app = await edit()
    await app.tap('pages.advertisement.material')
    await app.tap('图片2')
    await app.tap('确认(3)')
    app.world.adverts[0]!.source_id = '3'
    expect(await save(app)).toMatchObject({ advert_source_id: '2,3' })
  })

  it("keeps the library's order if both add pictures to a photo ad", async () => {
    const app = await edit({ advert_type: 1, advert_site: 5, source_id: '2' })
    await app.see('宣传位2')
    await app.tap('pages.advertisement.material')
    await app.tap('图片1')
    await app.tap('确认(2)')
    app.world.adverts[0]!.source_id = '2,3'
    expect(await save(app)).toMatchObject({ advert_source_id: '1,2,3' })
  })

  it.each([0, 1])(
    'reports a conflict if both add a picture, but only one fits (`advert_type` %i)',
    async advert_type => {
      const many = Array.from({ length: 13 }, (_, n) => materials.make({ source_id: n + 1 }))
      const ids = many.map(({ source_id }) => source_id).slice(2)
      const app = await edit({ advert_type, advert_site: 4, source_id: ids.join() }, { materials: many })
      await app.tap('pages.advertisement.material')
      await app.tap('图片1')
      await app.tap('确认(12)')
      app.world.adverts[0]!.source_id = [...ids, 2].join()
      await app.tap('common.confirm')
      await app.see('own.request.takenBack')
      expect(app.requests(saving)).toEqual([])
      expect(await save(app)).toMatchObject({ advert_source_id: [2, ...ids].join() })
    },
  )

  it("doesn't send a chosen picture that the colleague deletes from the library", async () => {
    const app = await edit()
    await app.tap('pages.advertisement.material')
    await app.tap('图片2')
    await app.tap('确认(3)')
    app.world.materials = pictures.filter(({ source_id }) => source_id !== 2)
    expect(await save(app)).toMatchObject({ advert_source_id: '1,3' })
  })

  it('reports a conflict if the user adds a picture, and the colleague switches to videos', async () => {
    const app = await edit()
    await app.tap('pages.advertisement.material')
    await app.tap('图片2')
    await app.tap('确认(3)')
    Object.assign(app.world.adverts[0]!, { advert_style: 2, source_id: '16' })
    await app.tap('common.confirm')
    await app.see('own.request.takenBack')
    expect(app.requests(saving)).toEqual([])
    expect(await save(app)).toMatchObject({ advert_style: '2', advert_source_id: '16' })
  })

  it('reports a conflict if the colleague switches to videos while the user is choosing pictures', async () => {
    const app = await edit()
    await app.tap('pages.advertisement.material')
    Object.assign(app.world.adverts[0]!, { advert_style: 2, source_id: '16' })
    await app.tap('图片2')
    await app.tap('确认(3)')
    await app.see('own.request.takenBack')
    await app.see('1个素材')
  })
})

it("can't save an ad that failed to load", async () => {
  const app = await openApp('/managementItem_11/adDetail/adDetail?advert_id=7', {
    replies: { '/nomall/source/advert_select': () => ({ state: 0 }) },
  })
  await app.see('own.list.retry')
  expect(app.shows('common.confirm')).toBe(false)
})

it.each([
  [3, 3],
  [4, 1], // the mini-program shows no videos
])('an ad that is switched to videos moves from place %i to %i', (site, moved) => {
  const content = { ...blankAd(adKinds.plan).content, site, ids: [1] }
  expect(withStyle(content, styles.videos, adKinds.plan)).toMatchObject({ site: moved, ids: [] })
})

describe('the first error of an ad', () => {
  const content = (more: Partial<Content>) => ({ content: { ...blankAd(adKinds.plan).content, ...more } })
  const noTime = { schedule: { ...blankAd(adKinds.plan).schedule, weekdays: [] } }
  it.each<[what: string, changed: Partial<AdForm>, count: number, ofPlan?: string, ofPhoto?: string]>([
    ['none: one picture needs no interval', {}, 1],
    ['several pictures of a plan without an interval', {}, 2, 'pictureCarouselIntervalTip'],
    ['a negative interval', content({ interval: '-1' }), 1, 'pictureCarouselIntervalTip', 'pictureCarouselIntervalTip'],
    ['none: videos have no interval', content({ style: styles.videos }), 2],
    ['no name', { name: '' }, 1, 'nameTip', 'adNameTip'],
    ['no weekday, even if the machines are missing, too', { ...noTime, machines: [] }, 1, 'dateTimeTip', 'dateTimeTip'],
    ['no machine', { machines: [] }, 1, 'selectPutMachine', 'selectPutMachine'],
    ['no material, even if the priority is taken, too', { priority: 2 }, 0, 'selectPutMaterials', 'selectPutMaterials'],
    ['a taken priority', { priority: 2 }, 1, 'sequenceTip', 'sequenceTip'],
  ])('%s', (_, changed, count, ofPlan, ofPhoto) => {
    const tips = [adKinds.plan, adKinds.photo].map(kind => {
      const form = { ...blankAd(kind), name: 'Summer', machines: [43], ...changed }
      const fault = adFaults(form, kind, { taken: ['2'], count }).find(Boolean)
      return fault ? fault.text.split('.').at(-1) : undefined
    })
    expect(tips).toEqual([ofPlan, ofPhoto])
  })
})
