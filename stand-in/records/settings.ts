/*
 * Keeps machine settings as differences from one set of defaults. Reading lays the stored values
 * of a machine code over the defaults, while saving first translates the parameter names of a
 * request into those of replies. The defaults also serve as the list of fields handed to
 * `knownFields`, so a new setting has to be added there first.
 */
import { knownFields, type Row } from '../table'
import type { World } from '../world'

/** The settings of a new machine. */
const factory = {
  has_game: 0,
  has_recharge: 0,
  count_down: 300,
  machine_tax: '',
  pay_type: '1,2',
  machine_remoney: '1,5,10,20',
  machine_ismoney: '5,10',
  pay_set: 1,
  max_bill: 0,
  rep_type: 0,
  rep_set: 0,
  pwd: '123456',
  is_pwd: 1,
  machine_rep_pwd: '',
  can_disinfect: 1,
  disinfect_time: 3,
  type_set: '0,2',
  type_time: '23,9',
  softness: -1,
  cream_out: -1,
  cream_outtime: '',
  machine_collocation_num: 0,
  wash_type: 0,
  wash_set: 0,
  juice_time: 0,
  disinfect_spot: '2,4',
  machine_game_total: 30,
  machine_game_set: 20,
  machine_game_price: 2,
  machine_game_pay: 1,
}
export type Settings = { [Name in keyof typeof factory]?: number | string }

/** Parameters that have another name in save requests (left) than in replies (right). */
const readAs: Record<string, string> = {
  gameSetup: 'has_game',
  recharge: 'has_recharge',
  countDown: 'count_down',
  paymentSetup: 'pay_type',
  pulseMoney: 'pay_set',
  maxBill: 'max_bill',
  rufund: 'rep_type',
  pulseMoneyRefund: 'rep_set',
  setMachinePwd: 'is_pwd',
  machinePwd: 'pwd',
  disinfect: 'can_disinfect',
  disindectTime: 'disinfect_time',
  powerSaveMode: 'type_set',
  powerSaveTime: 'type_time',
  outOrder: 'cream_out',
  outFoodTimeList: 'cream_outtime',
  disinfectSpot: 'disinfect_spot',
}

/**
 * Stored values win over the defaults. A code without stored settings gets the plain defaults, in
 * a new object, so changing the result leaves `factory` as it is.
 */
export const settingsOf = ({ settings }: World, code = ''): Settings => ({ ...factory, ...settings[code] })

/** A save request's parameters, under their names in replies. */
export const settingsFrom = (fields: Record<string, string>): Settings =>
  knownFields(factory as Row, fields, name => readAs[name] ?? name)
