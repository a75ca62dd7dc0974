import { describe, expect, it } from 'vitest'
import { openApp, type Context, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'

const page = 'managementItem_2/paraMessage/paraMessage'
const code = '860921043'
const openWith = (query: string, setup?: Setup) => openApp(`/${page}?${query}` as PagePath, setup)
const open = (machine_type = 1, setup?: Setup) =>
  openWith(`machine_message=${JSON.stringify({ machine_code: code, machine_state: 2, machine_type })}`, setup)

const requests = (app: Awaited<ReturnType<typeof open>>, type: string) =>
  app.requests('/dev').filter(({ fields }) => fields.req_type === type)
const saved = (app: Awaited<ReturnType<typeof open>>) => requests(app, 'gen_machine_set').map(({ fields }) => fields)

const parameters = {
  pay_type: '1,7,12',
  pay_set: '0.5',
  rep_type: 1,
  rep_set: 2,
  machine_remoney: '5,10',
  machine_ismoney: '5',
  max_bill: 20,
  has_game: 1,
  has_recharge: 0,
  count_down: 60,
  machine_tax: 6,
  pwd: '123456',
  is_pwd: 1,
  machine_rep_pwd: '777777',
  type_set: '0',
}
/** Replies by request type. All other requests succeed. */
const gateway = (answers: Record<string, object>): Setup => ({
  replies: { '/dev': ({ fields }: Context) => answers[fields.req_type ?? ''] ?? { state: 1, data: {} } },
})
const settings = { state: 1, data: { list: parameters } }
const password = 'pages.machine.machineAdminPassword'

it("changes a machine's password, and keeps all other settings", async () => {
  const terminal = { state: 1, data: { list: { pay_type: '1', rep_type: 0 } } }
  const app = await open(1, gateway({ get_machine_set: settings, get_terminal_set: terminal }))
  await app.fill(password, '008800')
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(saved(app)).toEqual([
    expect.objectContaining({
      code,
      code_list: code,
      machinePwd: '008800',
      setMachinePwd: '1',
      machine_rep_pwd: '777777',
      gameSetup: '1',
      recharge: '0',
      countDown: '60',
      machine_tax: '6',
      paymentSetup: '1,7,12',
      pulseMoney: '0.5',
      maxBill: '20',
      rufund: '1',
      pulseMoneyRefund: '2',
      machine_ismoney: '5',
      machine_roll: '2',
      softness: '-1', // the default, since the reply has no softness
      powerSaveTime: '23,9',
    }),
  ])
  await app.at('pages/index/index')
})

describe('the game settings', () => {
  const opened = { machine_code: code, machine_title: 'Hall', machine_id: '43', machine_type: '1', machine_dev: '1' }
  const openPlaying = (has_game: number) =>
    openWith(
      `${new URLSearchParams(opened).toString()}&machine_message=${JSON.stringify({ machine_code: code, machine_type: 1 })}`,
      gateway({ get_machine_set: { state: 1, data: { list: { ...parameters, has_game } } } }),
    )

  it('open for a machine that has games', async () => {
    const app = await openPlaying(1)
    await app.tap('own.gameSetting.title')
    await app.at('managementItem_2/gameSetting/gameSetting')
    expect(app.query()).toEqual(opened)
  })
  it('are missing for other machines', async () => {
    const app = await openPlaying(0)
    await app.see(password)
    expect(app.shows('own.gameSetting.title')).toBe(false)
  })
})

it('masks the password until the eye is tapped', async () => {
  const app = await open()
  const field = () => app.openFields()[0]!
  expect(field().type).toBe('password')
  await app.tap('own.PublicMessage.showPassword')
  expect(field().type).toBe('text')
  expect(field().value).toBe('123456')
})

describe('a save is refused', () => {
  it.each([
    ['', 'pages.machine.homeLoginPasswordTip'],
    ['12345', 'tips.passwordFormat'],
  ])('with the password "%s", until it is corrected', async (typed, text) => {
    const app = await open()
    await app.fill(password, typed)
    await app.tap('common.confirm')
    await app.see(text)
    expect(saved(app)).toEqual([])
    await app.fill(password, '008800')
    await app.miss(text)
  })
  it('by the server, and the page stays open', async () => {
    const app = await open(1, gateway({ get_machine_set: settings, gen_machine_set: { state: 0 } }))
    await app.tap('common.confirm')
    await app.see('tips.setFail')
    await app.at(page)
  })
})

it.each([
  ['fail to load', { state: 0 }],
  ['are empty', { state: 1, data: { list: {} } }],
])('offers no save if the settings %s, until a retry has loaded them', async (_, reply) => {
  const answers: Record<string, object> = { get_machine_set: reply }
  const app = await open(1, gateway(answers))
  await app.see('own.list.retry')
  expect(app.shows('common.confirm')).toBe(false)
  answers.get_machine_set = settings
  await app.tap('own.list.retry')
  await app.tap('common.confirm')
  expect(saved(app)).toEqual([expect.objectContaining({ machinePwd: '123456', paymentSetup: '1,7,12' })])
})

it("sends a family's own settings back unchanged", async () => {
  const own = {
    can_disinfect: 1,
    disinfect_time: 4,
    type_set: '1',
    type_time: '22,6',
    softness: -1,
    cream_out: 1,
    cream_outtime: '2.5,4',
    machine_collocation_num: 5,
    wash_type: 2,
    wash_set: '90',
    juice_time: 7,
    disinfect_spot: '3,5',
  }
  const app = await open(3, gateway({ get_machine_set: { state: 1, data: { list: { ...parameters, ...own } } } }))
  await app.fill(password, '008800')
  await app.tap('common.confirm')
  expect(saved(app)).toEqual([
    expect.objectContaining({
      disinfect: '1',
      disindectTime: '4',
      powerSaveMode: '1',
      powerSaveTime: '22,6',
      softness: '-1',
      outOrder: '1',
      outFoodTimeList: '2.5,4',
      machine_collocation_num: '5',
      wash_type: '2',
      wash_set: '90',
      juice_time: '7',
      disinfectSpot: '3,5',
    }),
  ])
})

it("saves even if the payment terminal's data fails to load", async () => {
  const app = await open(1, gateway({ get_machine_set: settings, get_terminal_set: { state: 0 } }))
  await app.tap('common.confirm')
  expect(saved(app)).toHaveLength(1)
})

it("offers neither fields nor a save for a children's car", async () => {
  const app = await open(9)
  await app.see('tips.noData')
  expect([app.shows(password), app.shows('common.confirm')]).toEqual([false, false])
})

it('gives several machines the same password, without loading settings or sending payment methods', async () => {
  const app = await openWith('operate=1&machine_type=3&code_list=["860921043","860921044"]')
  await app.fill(password, '246810')
  await app.tap('common.confirm')
  await app.see('是否修改选中的2台设备的设置？')
  expect(app.requests('/dev')).toEqual([])
  await app.tap('common.confirm')
  expect(app.requests('/dev')).toHaveLength(1)
  const [fields] = saved(app)
  expect(fields).toMatchObject({
    code,
    code_list: '860921043,860921044',
    machinePwd: '246810',
    machine_rep_pwd: '',
    softness: '-1',
    outFoodTimeList: '',
    powerSaveMode: '0,2',
  })
  for (const single of ['paymentSetup', 'rufund', 'machine_roll', 'machine_ismoney', 'disinfectSpot'])
    expect(fields).not.toHaveProperty(single)
})
