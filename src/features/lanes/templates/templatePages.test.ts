import { describe, expect, it, onTestFinished } from 'vitest'
import { openApp, type Setup } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import type { PagePath } from '@/navigation/pages'
import { tapLimits } from '@/ui/overlay/lastTap'
import { aMachine } from '../../../../stand-in/records/machines'
import { templates } from '../../../../stand-in/records/templates'
import type { World } from '../../../../stand-in/world'

const page = 'managementItem_5/channelFormwork/channelFormwork'
const add = '/nomall/template/template_add'
const weigh = '/nomall/template/template_weigh_add'

async function openTemplates(setup: Setup & Partial<World> = {}) {
  const app = await openApp(page, setup)
  await app.see('pages.machine.addMachineTemplateTip')
  await app.tap('common.confirm')
  const saved = (name: string) => app.world.templates.find(template => template.temp_name === name)
  return { app, saved }
}

describe('saves', () => {
  it('a new template for vending machines', async () => {
    const { app, saved } = await openTemplates()
    await app.tap('pages.machine.addTemplate')
    await app.tap('pages.machine.springGridTemplate')
    await app.tap('common.confirm')
    await app.see('pages.machine.templateNameTip')
    await app.fill('pages.machine.templateNameTip', 'Nine')
    await app.tap('common.confirm')
    await app.see('pages.machine.pleaseSelectChannel')
    await app.tap('行 1')
    app.list().scrollTo({ top: 900 })
    await app.tap('05号') // deselected, so the batch leaves it alone
    await app.tap('common.batchSet')
    await app.fill('pages.goods.capacity', '7')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.see('pages.machine.templateAddTip1')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    await app.at(page)
    await app.see('Nine')
    expect(app.sent(add)).toMatchObject({ type: '1', channel_id: '01,02,03,04,05,06,07,08,09,10' })
    expect(
      saved('Nine')
        ?.temp_channel_new.map(lane => lane.channel_capacity)
        .join(),
    ).toBe('7,7,7,7,5,7,7,7,7,7')
  })
  it('a new template for weighing cabinets', async () => {
    const { app } = await openTemplates()
    await app.tap('pages.machine.addTemplate')
    await app.tap('pages.machine.weightTemplate')
    await app.fill('pages.machine.templateNameTip', 'Scales')
    await app.fill('02号，容量', '7')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    await app.at(page)
    await app.see('Scales 称重柜模板 5个货道')
    expect(app.sent(weigh)).toMatchObject({
      type: '6',
      temp_id: '0',
      temp_a_door_lock: '1',
      temp_a_stock_num: '5',
      channel_id: '01,02,03,04,05',
      channel_capacity: '20,7,20,20,20',
    })
  })
  it('the new name of a template for french fries, and keeps all its lanes', async () => {
    const { app, saved } = await openTemplates()
    const before = saved('Fries machine with two fully equipped cabinets (and six sauces)')!.temp_channel_new
    await app.tap('Fries machine with two fully equipped cabinets (and six sauces)')
    await app.tap('common.edit')
    expect(app.canTap('121')).toBe(false) // sauces can't be deselected
    await app.fill('pages.machine.templateName', 'Fries')
    await app.tap('common.confirm')
    await app.see('pages.machine.templateAddTip2')
    await app.tap('common.confirm')
    await app.at(page)
    expect(saved('Fries')).toMatchObject({ temp_type_id: 15, temp_channel_new: before })
    expect(app.sent(add)).toMatchObject({ num: '252' })
  })
  it('a template for weighing machines, and keeps its cabinet B', async () => {
    const { app, saved } = await openTemplates()
    await app.tap('Weighing cabinet with two doors')
    await app.tap('common.edit')
    await app.fill('pages.machine.trayAmount', '2')
    await app.press('Enter')
    await app.tap('common.confirm')
    await app.at(page)
    expect(saved('Weighing cabinet with two doors')).toMatchObject({
      temp_a_stock_num: 2,
      temp_b_door_lock: 2,
      temp_b_left_stock_num: 3,
      temp_b_right_stock_num: 2,
      temp_channel_new: Array.from({ length: 7 }, () => expect.objectContaining({ channel_capacity: 20 })),
    })
  })
  it('the kind and the capacity of single lanes', async () => {
    const { app, saved } = await openTemplates()
    const name = 'Standard with 40 lanes'
    const open = async () => {
      await app.tap(name)
      await app.tap('common.edit')
      await app.see('01号')
    }
    await open()
    await app.fill('02号，容量', '7')
    await app.press('Tab')
    await app.tap('类型 弹簧')
    await app.see('common.cancel')
    await app.tap('pages.machine.lattice')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.at(page)
    expect(saved(name)!.temp_channel_new.slice(0, 2)).toMatchObject([
      { channel_style: 2, channel_capacity: 1 },
      { channel_style: 1, channel_capacity: 7 },
    ])
    await open()
    await expect.poll(() => ['02号，容量', '03号，容量'].map(app.value)).toEqual(['7', '8'])
  })
  it('the doors and trays of a weighing cabinet', async () => {
    const { app } = await openTemplates()
    const open = async () => {
      await app.tap('Weighing cabinet with two doors')
      await app.tap('common.edit')
      await app.see('01号')
    }
    await open()
    await app.tap('pages.machine.singleControl')
    await app.tap('pages.machine.doubleControl')
    await app.tap('common.confirm')
    await app.fill('pages.machine.leftTrayAmount', '2')
    await app.fill('pages.machine.rightTrayAmount', '1')
    await app.fill('03号，容量', '7')
    await app.press('Tab')
    await app.tap('common.confirm')
    await app.at(page)
    await open()
    await app.see('pages.machine.doubleControl')
    const fields = ['pages.machine.leftTrayAmount', 'pages.machine.rightTrayAmount', '01号，容量', '03号，容量']
    expect(fields.map(app.value)).toEqual(['2', '1', '20', '7'])
  })
  it('more machines for a template, and keeps those that have it', async () => {
    const { app, saved } = await openTemplates()
    const { machine_id: before } = saved('Standard with 40 lanes')!
    await app.tap('Standard with 40 lanes')
    await app.tap('pages.machine.addMachine')
    await app.tap('860921043 · Standard with 40 lanes')
    await app.tap('Library basement')
    await app.fill('pages.market.pleaseFillMachineKeyword', 'Station')
    await app.press('Enter')
    await app.miss('Library basement')
    await app.tap('全选-已选 1/共3')
    await app.tap('common.confirm')
    await app.see('选中的3台设备') // with the one that the search hides
    await app.tap('common.confirm')
    await app.see('pages.system.assignSuccess')
    await app.at(page)
    expect(app.sent('/nomall/template/template_machine')).toMatchObject({ machine_id: '168,196,203' })
    expect(saved('Standard with 40 lanes')?.machine_id).toEqual([...before, 168, 196, 203])
  })
})

it("offers common fresh-food cabinets, and disables a machine's checkbox once it has the template, even if the save's reply was lost", async () => {
  const { freshI, freshII } = allMachineDev
  // The family, and the model.
  const kinds = [
    [2, 9],
    [2, 9],
    [2, freshI],
    [2, freshII],
    [1, 1],
  ] as const
  const app = await openApp(
    '/managementItem_5/channelFormwork/formworkMachine?formwork_id=11&machine_type=2&select_machine=[43]',
    {
      machines: kinds.map(([machine_has_type, machine_has_dev], n) =>
        aMachine({ machine_id: 43 + n, machine_title: `M${43 + n}`, machine_has_type, machine_has_dev }),
      ),
      templates: [templates.make({ temp_id: 11, temp_name: 'Ours', machine_id: [43] })],
    },
  )
  await app.see('M44')
  expect([app.rows(/M\d+/), app.marked(/M\d+/)]).toEqual([['M43', 'M44'], ['M43']])
  await app.tap('M44')
  await app.tap('common.confirm')
  const late = app.hold('/nomall/template/template_machine')
  await app.tap('common.confirm')
  app.world.templates[0]!.machine_id = [43, 44]
  late.lose()
  await app.see('own.request.unknown')
  const canChange = () => app.openFields().some(box => box.ariaLabel === 'M44')
  await expect.poll(() => [app.isMarked('M43'), app.isMarked('M44'), canChange()]).toEqual([true, true, false])
})

it('selects new lanes for batch setting, and leaves the sauces selected when "select all" is unchecked', async () => {
  const app = await openApp('/managementItem_5/formworkDetail/formworkDetail?type=15')
  const together = async () => {
    await app.tap('common.batchSet')
    const numbers = document.querySelector('.numbers')!.textContent
    await app.tap('common.cancel')
    return numbers
  }
  await app.tap('13')
  await app.tap('14')
  await app.tap('pages.machine.channelNum')
  expect(await together()).toBe('03–08') // the sauces; lanes 13 and 14 are displayed as 01 and 02
  await app.tap('13')
  await app.tap('13') // an added lane is selected
  expect(await together()).toBe('01, 03–08')
  await app.tap('pages.machine.channelNum')
  expect([await together(), app.isMarked('pages.machine.channelNum')]).toEqual(['01–08', true])
  await app.tap('pages.machine.channelNum')
  expect([await together(), app.isMarked('pages.machine.channelNum')]).toEqual(['03–08', false])
})

it.each([
  ['Standard with 40 lanes', 'pages.goods.capacity'],
  ['Weighing cabinet with two doors', '容量/kg'],
])('deselects lanes after a batch has set them: %s', async (name, field) => {
  const { app } = await openTemplates()
  await app.tap(name)
  await app.tap('common.edit')
  await app.see('02号')
  for (const capacity of ['7', '9']) {
    await app.tap('common.batchSet')
    await app.fill(field, capacity)
    await app.tap('common.confirm')
    expect(app.isMarked('pages.machine.channelNum')).toBe(false)
    await app.tap('02号')
  }
  expect(['01号，容量', '02号，容量'].map(app.value)).toEqual(['7', '9'])
})

it.each([
  ['Standard with 40 lanes', add],
  ['Weighing cabinet with two doors', weigh],
])("keeps the user's input after a pull to refresh, and reloads the rest: %s", async (name, save) => {
  const { app, saved } = await openTemplates()
  await app.tap(name)
  await app.tap('common.edit')
  await app.fill('pages.machine.templateName', 'Mine')
  saved(name)!.temp_channel_new[0]!.channel_capacity = 17
  await app.drag()
  await expect.poll(() => app.requests('/nomall/template/template_detail')).toHaveLength(2)
  await app.tap('common.confirm')
  if (save === add) await app.tap('common.confirm') // answers the question
  await app.at(page)
  expect(app.sent(save)).toMatchObject({ temp_name: 'Mine', channel_capacity: expect.stringMatching(/^17,/) as string })
})

it('keeps a lane that a colleague has added if the user has only toggled a checkbox', async () => {
  const { app, saved } = await openTemplates()
  const name = 'Standard with 40 lanes'
  await app.tap(name)
  await app.tap('common.edit')
  await app.tap('01号')
  const lanes = saved(name)!.temp_channel_new
  lanes.push({ ...lanes[0]!, channel_id: '41', channel_id_show: '41' })
  const before = structuredClone(lanes)
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.at(page)
  expect(saved(name)!.temp_channel_new).toEqual(before)
})

it('reports a conflict if a colleague has removed a changed lane, and ignores taps on rows that have just moved', async () => {
  const { app, saved } = await openTemplates()
  const name = 'Standard with 40 lanes'
  await app.tap(name)
  await app.tap('common.edit')
  await app.see('02号')
  await app.fill('02号，容量', '7')
  await app.press('Tab')
  const lanes = saved(name)!.temp_channel_new
  lanes.splice(1, 1)
  const before = structuredClone(lanes)
  tapLimits.unseen = 60_000 // ms for which a row that has just moved ignores taps
  onTestFinished(() => void (tapLimits.unseen = NaN))
  await app.tap('common.confirm')
  await app.see('own.request.takenBack')
  await app.tap('05号')
  expect(app.marked().join()).toContain('05号')
  tapLimits.unseen = NaN
  expect(app.requests(add)).toEqual([])
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.at(page)
  expect(saved(name)!.temp_channel_new).toEqual(before)
})

it("reports a conflict if a colleague has changed the door locks, and shows the colleague's trays", async () => {
  const { app, saved } = await openTemplates()
  const name = 'Weighing cabinet with two doors'
  await app.tap(name)
  await app.tap('common.edit')
  await app.fill('pages.machine.trayAmount', '2')
  await app.press('Enter')
  const locks = { temp_a_door_lock: 2, temp_a_stock_num: 0, temp_a_left_stock_num: 3, temp_a_right_stock_num: 4 }
  Object.assign(saved(name)!, locks)
  await app.tap('common.confirm')
  await app.see('own.request.takenBack')
  expect([app.value('pages.machine.leftTrayAmount'), app.requests(weigh)]).toEqual(['3', []])
  await app.tap('common.confirm')
  await app.at(page)
  expect(saved(name)).toMatchObject(locks)
})

it.each(['formworkDetail/formworkDetail?type=1&formwork_id=11', 'formworkDetail/weighFormwork?formwork_id=13'])(
  'offers no save if the template fails to load: %s',
  async address => {
    const refuse = { '/nomall/template/template_detail': () => ({ state: 0 }) }
    const app = await openApp(`/managementItem_5/${address}` as PagePath, { replies: refuse })
    await app.see('tips.loadFail')
    expect(app.shows('common.confirm') || app.shows('pages.machine.templateName')).toBe(false)
  },
)

it('stops a template, puts it into effect and deletes it', async () => {
  const { app, saved } = await openTemplates()
  const name = 'Standard with 40 lanes'
  await app.tap(name)
  await app.tap('pages.machine.stopUse')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(saved(name)?.temp_status).toBe(1)
  await app.tap(name)
  await app.tap('pages.machine.takeEffect')
  await expect.poll(() => saved(name)?.temp_status).toBe(2)
  await app.tap(name)
  await app.tap('common.delete')
  await app.see('是否要删除')
  await app.tap('common.confirm')
  await app.miss(name)
})

it('offers to stop a template with status 2, and to put any other into effect', async () => {
  const { app, saved } = await openTemplates({
    templates: [0, '0', 3, 7, undefined, '2'].map((temp_status, n) =>
      Object.assign(templates.make({ temp_id: n + 1, temp_name: `T${n}` }), { temp_status }),
    ),
  })
  for (const name of ['T0', 'T1', 'T2', 'T3', 'T4']) {
    await app.tap(name)
    await app.tap('pages.machine.takeEffect')
    await expect.poll(() => saved(name)?.temp_status).toBe(2)
  }
  await app.tap('T5')
  await app.see('pages.machine.stopUse')
})

it('filters the templates by tab and search', async () => {
  const { app } = await openTemplates()
  await app.see('Burger machine')
  expect(app.rows()).toEqual(
    expect.arrayContaining([
      'Weighing cabinet with two doors 称重柜模板 9个货道 · 2台设备 已生效',
      'Pizza machine 披萨机模板 6个货道 · 2台设备 未生效',
      'Burger machine 汉堡机模板 12个货道 · 2台设备 未生效',
    ]),
  )
  await app.fill('pages.machine.freightChannelTemplateNameTip', 'Machine')
  await app.press('Enter')
  await app.miss('Weighing cabinet with two doors')
  await app.tap('pages.machine.notEffect')
  await app.see('Pizza machine')
  await app.miss('Burger machine') // has status 3, so only the tab "All" lists it
  await app.tap('pages.machine.effective')
  await app.miss('Pizza machine')
})

it("opens the editor of each family, and lists the machines of a template's family", async () => {
  const { app } = await openTemplates()
  for (const [name, type] of [
    ['pages.machine.generalFreshTemplate', '2'],
    ['pages.machine.pizzaTemplate', '10'],
    ['pages.machine.frenchFriesTemplate', '15'],
    ['pages.machine.hamburgerTemplate', '16'],
  ] as const) {
    await app.tap('pages.machine.addTemplate')
    await app.tap(name)
    await app.at('managementItem_5/formworkDetail/formworkDetail')
    expect(app.query()).toEqual({ type })
    await app.back()
  }
  await app.tap('Pizza machine')
  await app.tap('pages.machine.addMachine')
  await app.at('managementItem_5/channelFormwork/formworkMachine')
  expect(app.query()).toMatchObject({ machine_type: '10' })
})
