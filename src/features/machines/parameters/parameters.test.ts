import { describe, expect, it } from 'vitest'
import type { MachineParameterSet } from '@/api/machines'
import { defaultReplenishPassword } from '@/deployment'
import { commonDefaults, commonFields, moneyFields, withParameters, withTerminal } from './commonSettings'
import { configFrom, familyFields } from './familyParameters'
import { corrected } from './familySettings'

const aSet = (own: Partial<MachineParameterSet> = {}): MachineParameterSet => ({
  has_game: 0,
  has_recharge: 0,
  count_down: 300,
  machine_tax: '',
  pay_type: '1',
  pay_set: 0,
  max_bill: 0,
  machine_remoney: '',
  machine_ismoney: '',
  rep_type: 0,
  rep_set: 0,
  pwd: '123456',
  is_pwd: 0,
  machine_rep_pwd: '',
  can_disinfect: 0,
  disinfect_time: 3,
  type_set: '0',
  type_time: '23,9',
  softness: -1,
  cream_out: -1,
  cream_outtime: '',
  machine_collocation_num: 0,
  wash_type: 0,
  wash_set: 0,
  juice_time: 0,
  disinfect_spot: '',
  ...own,
})

describe('sends back the settings that all families share', () => {
  it.each<[string, Partial<MachineParameterSet>, object]>([
    [
      'switches and passwords',
      { has_game: 1, has_recharge: 1, count_down: 60, pwd: '000123', is_pwd: 1, machine_rep_pwd: '654321' },
      { gameSetup: 1, recharge: 1, countDown: 60, machinePwd: '000123', setMachinePwd: 1, machine_rep_pwd: '654321' },
    ],
    [
      'a default restocking password if none is set',
      { machine_rep_pwd: '' },
      { machine_rep_pwd: defaultReplenishPassword },
    ],
    ['payment methods', { pay_type: '9,1,3' }, { paymentSetup: '1,3,9' }],
    ['the payment method 12, which counts as 1 and 2', { pay_type: '12' }, { paymentSetup: '1,2' }],
    ['amounts', { pay_set: '0.5', max_bill: 20 }, { pulseMoney: '0.5', maxBill: 20 }],
    ['amounts of 0, as an empty text', { pay_set: '0.00', max_bill: 0 }, { pulseMoney: '', maxBill: '' }],
    ['that customers get no change', { rep_type: 0, rep_set: 5 }, { rufund: 0, pulseMoneyRefund: 0 }],
    ['that customers get change in coins', { rep_type: 1, rep_set: 5 }, { rufund: 1, pulseMoneyRefund: 5 }],
    ['that customers get change in bills', { rep_type: 2, rep_set: 10 }, { rufund: 2, pulseMoneyRefund: 10 }],
    ['accepted bills', { machine_remoney: '1,5,10,50', machine_ismoney: '5,50' }, { machine_ismoney: '5,50' }],
    ['no accepted bill', { machine_remoney: '1,5', machine_ismoney: '' }, { machine_ismoney: null }],
    [
      'the only bill, which is always accepted',
      { machine_remoney: '10', machine_ismoney: '' },
      { machine_ismoney: '10' },
    ],
  ])('%s', (_, set, sent) => {
    const common = withParameters(withParameters(commonDefaults(), aSet(set)), aSet(set)) // a second load changes nothing
    expect({ ...commonFields(common), ...moneyFields(common) }).toMatchObject(sent)
  })
})

describe('offers the payment methods that the terminal supports, and locks the method if there is only one', () => {
  it.each([
    { pay_type: '1,2,9', rep_type: 1, shown: [1, 2, 9], locked: [], change: true },
    { pay_type: '4', rep_type: 0, shown: [4], locked: [4], change: false },
  ])('with the codes $pay_type', ({ pay_type, rep_type, shown, locked, change }) => {
    const common = withTerminal(commonDefaults(), { pay_type, rep_type, machine_has_lock: 0 })
    const codes = (field: 'shown' | 'disabled' | 'checked') =>
      common.pay_types.filter(way => way[field]).map(way => way.code)
    expect(codes('shown')).toEqual(shown)
    expect(codes('disabled')).toEqual(locked)
    expect(codes('checked')).toEqual(locked)
    expect(common.showRefund).toBe(change)
  })
})

describe("sends back the family's own settings", () => {
  const none = {
    disinfect: 0,
    disindectTime: 3,
    powerSaveMode: '0,2',
    powerSaveTime: '23,9',
    softness: -1,
    outOrder: 0,
    outFoodTimeList: '',
    machine_collocation_num: 0,
    wash_type: 0,
    wash_set: 0,
    juice_time: 0,
    disinfectSpot: null,
  }
  const ice = { ...none, powerSaveMode: '0', softness: 0, outFoodTimeList: '3,3,3,3,3,3', machine_collocation_num: 1 }
  const pizza = { ...none, powerSaveMode: '0', disinfectSpot: '23,9' }

  it.each<[string, number, Partial<MachineParameterSet>, object]>([
    ['the defaults for a family without own settings', 1, { can_disinfect: 1, type_time: '1,2' }, none],
    ['ice cream, never set', 3, {}, ice],
    [
      'ice cream, outdoor and saving energy',
      3,
      { can_disinfect: 1, disinfect_time: 4, type_set: '3,2', type_time: '22,6', softness: 2, cream_out: 1 },
      { ...ice, disinfect: 1, disindectTime: 4, powerSaveMode: '3,2', powerSaveTime: '22,6', softness: 2, outOrder: 1 },
    ],
    ['ice cream, not saving energy', 3, { type_set: '0,1' }, ice],
    [
      'ice cream, times for only two of the six materials',
      3,
      { cream_outtime: '2.5,4', machine_collocation_num: 3 },
      { ...ice, outFoodTimeList: '2.5,4,3,3,3,3', machine_collocation_num: 3 },
    ],
    [
      'ice cream, times for more than six materials',
      3,
      { cream_outtime: '1,2,3,4,5,6,7' },
      { ...ice, outFoodTimeList: '1,2,3,4,5,6' },
    ],
    ['juice, never cleaned', 4, { wash_set: 7, juice_time: 2 }, { ...none, juice_time: 2 }],
    ['juice, cleaned after 20 cups', 4, { wash_type: 1, wash_set: 20 }, { ...none, wash_type: 1, wash_set: 20 }],
    ['juice, cleaned after 90 minutes', 4, { wash_type: 2, wash_set: 90 }, { ...none, wash_type: 2, wash_set: 90 }],
    [
      "children's car with lights",
      9,
      { disinfect_time: 20, type_set: '0,2', type_time: '18,6' },
      { ...none, disinfect: 1, disindectTime: 20, powerSaveTime: '18,6' },
    ],
    ["children's car without lights", 9, { type_set: '0' }, { ...none, disinfect: 1, powerSaveMode: '0' }],
    [
      'pizza, kept warm and disinfected',
      10,
      { can_disinfect: 1, disinfect_time: 250, type_set: '1', type_time: '8,20', disinfect_spot: '2,4' },
      {
        ...pizza,
        disinfect: 1,
        disindectTime: 250,
        powerSaveMode: '1',
        powerSaveTime: '8,20',
        disinfectSpot: '2,4',
      },
    ],
    ['pizza, neither kept warm nor disinfected', 10, {}, pizza],
  ])('%s', (_, family, set, sent) => {
    expect(familyFields(configFrom(family, aSet(set)))).toEqual(sent)
  })
})

it.each([
  ['cleanCups', { 150: 99, 0: 1, '-3': 1, 20: 20 }],
  ['cleanMinutes', { 3: 5, 1200: 999, 0: 5, 60: 60 }],
  ['carDisinfection', { 45: 30, '-5': 30, 12: 12, 0: 0 }],
  ['pizzaDuration', { 401: 0, '-1': 0, 400: 400 }],
] as const)('%s corrects numbers that are out of range', (rule, cases) => {
  expect(Object.fromEntries(Object.keys(cases).map(typed => [typed, corrected[rule](Number(typed))]))).toEqual(cases)
})
