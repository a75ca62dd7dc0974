import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { showPart } from '@kit'
import CarSettingsForm from './CarSettingsForm.vue'
import { commonDefaults } from './commonSettings'
import { carDefaults, iceCreamDefaults, juiceDefaults, pizzaDefaults } from './familySettings'
import IceCreamSettingsForm from './IceCreamSettingsForm.vue'
import JuiceSettingsForm from './JuiceSettingsForm.vue'
import PizzaSettingsForm from './PizzaSettingsForm.vue'
import CommonSettingsForm from './CommonSettingsForm.vue'

it('edits payment methods, accepted bills, and how change is given', async () => {
  const settings = reactive({ ...commonDefaults(), machine_code: 'A1', machine_type_id: 1, showRefund: true })
  settings.pay_face_value = [
    { value: '5', checked: false, disabled: false },
    { value: '10', checked: true, disabled: true },
  ]
  settings.pay_types[0]!.shown = false
  const app = await showPart(CommonSettingsForm, { modelValue: settings, state: 1 })
  await app.see('machine.offline')
  expect(app.shows('pages.personal.scanCodePay')).toBe(false)
  await app.tap('pages.order.coinPayment')
  await app.fill('pages.order.coinPulseAmount', '0.5')
  expect(app.shows('pages.order.allowAcceptMoney')).toBe(false)
  await app.tap('pages.order.mdbCashPayment')
  await app.tap('5')
  await app.tap('pages.order.refundCash')
  await app.fill('pages.order.refundCashPulseAmount', '10')
  await app.press('Tab')
  expect(settings).toMatchObject({ pay_way_money: '0.50', refund_money: 2, refund_money_pulse: '10.00' })
  expect(settings.pay_types.filter(way => way.checked).map(way => way.code)).toEqual([2, 5])
  expect(settings.pay_face_value.map(bill => bill.checked)).toEqual([true, true])
})

it('edits an ice-cream machine, and limits how long each material flows', async () => {
  const settings = reactive(iceCreamDefaults())
  const app = await showPart(IceCreamSettingsForm, { modelValue: settings })
  await app.tap('own.IceParaMessage.energySavingMode')
  await app.see('23 : 00')
  await app.tap('pages.machine.normal')
  await app.tap('pages.machine.outdoor')
  await app.tap('common.confirm')
  await app.fill('材料1', '9')
  await app.fill('材料2', '2.5')
  await app.fill('材料3', '0')
  await app.fill('材料4', '9')
  await app.press('Enter')
  expect(settings).toMatchObject({ openEnergySaving: true, currentMode: 2 })
  expect(settings.material_down_time.map(material => material.down_time)).toEqual([8, 2.5, 1, 5, 3, 3])
})

it('limits the cups and minutes between the cleanings of a juice machine, and keeps them if cleaning is switched off', async () => {
  const settings = reactive(juiceDefaults())
  const app = await showPart(JuiceSettingsForm, { modelValue: settings })
  await app.tap('own.JuiceParaMessage.autoClean')
  await app.fill('5', '150')
  await app.tap('own.JuiceParaMessage.cleanByMinute')
  await app.fill('5', '3')
  await app.tap('own.JuiceParaMessage.autoClean')
  expect(app.shows('own.JuiceParaMessage.cleanByMinute')).toBe(false)
  expect(settings).toMatchObject({ openClean: false, cleanMode: 2, clean_cup_num: 99, clean_min_num: 5 })
})

it("emits `update` if the start hour of a car's lights changes, but not if the end hour does", async () => {
  const settings = reactive({ ...carDefaults(), openLightMode: true })
  const app = await showPart(CarSettingsForm, {
    modelValue: settings,
    machine: { code: 'C1', kind: 'Car', state: 2 },
  })
  await app.see('machine.online')
  await app.fill('15', '45')
  const choose = async (from: string, to: string) => {
    await app.tap(from)
    await app.tap(to)
    await app.tap('common.confirm')
  }
  await choose('09 : 00', '08 : 00')
  expect(app.heard.filter(([name]) => name === 'update')).toEqual([])
  await choose('23 : 00', '22 : 00')
  expect(app.heard.filter(([name]) => name === 'update')).toHaveLength(1)
  expect(settings).toMatchObject({ disinfect_time: 30, currentFirst: 22, currentLast: 8 })
})

it('stores how long pizzas are kept warm, but only once the field loses focus', async () => {
  const settings = reactive({ ...pizzaDefaults(), openLightMode: true })
  const app = await showPart(PizzaSettingsForm, { modelValue: settings })
  await app.fill('100', '250.7')
  expect(settings.disinfect_time).toBe(100)
  await app.tap('own.JuiceParaMessage.disinfect')
  expect(settings).toMatchObject({ disinfect_time: 250, canDisinfect: true })
})
