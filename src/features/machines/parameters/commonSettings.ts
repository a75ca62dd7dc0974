import type { MachineParameterSet, TerminalRecord } from '@/api/machines'
import type { Amount, Joined } from '@/api/records'
import { defaultReplenishPassword } from '@/deployment'
import type { TextKey } from '@/language'
import { isOn, valuesOf } from './serverValues'

/** A payment method. `code` is the server's. */
interface PayWay {
  code: number
  name: TextKey
  checked: boolean
  /** The machine's payment terminal supports it. */
  shown: boolean
  disabled: boolean
}
interface FaceValue {
  value: string
  checked: boolean
  disabled: boolean
}

/** The settings that all families share. */
export interface CommonSettings {
  machine_code: string
  /** The machine's family and model, in words. */
  machine_type: string
  /** The family's code. */
  machine_type_id: number | ''
  game_mode: boolean
  recharge_mode: boolean
  count_down: Amount
  pay_types: PayWay[]
  /** The value of one pulse of the coin acceptor, and the highest accepted bill. */
  pay_way_money: Amount
  pay_money_limit: Amount
  /** The bills that the machine can take. It accepts the checked ones. */
  pay_face_value: FaceValue[]
  /** The terminal can give change. */
  showRefund: boolean
  /** Gives change: 0 never, 1 in coins, 2 in bills. */
  refund_money: number
  /** The value of one pulse when change is given in coins, and in bills. */
  refund_coin: Amount
  refund_money_pulse: Amount
  /** For the machine's own menu. */
  password: string
  /** The menu asks for the password. */
  openPwd: boolean
  /** The password for restocking. */
  setPwd: string
  machine_tax: Amount
}

export const coinPay = 2
export const billPay = 3
export const mdbBillPay = 5
const payWays: readonly (readonly [code: number, name: TextKey])[] = [
  [1, 'pages.personal.scanCodePay'],
  [coinPay, 'pages.order.coinPayment'],
  [billPay, 'pages.order.cashPayment'],
  [4, 'pages.order.bankCardPayment'],
  [mdbBillPay, 'pages.order.mdbCashPayment'],
  [6, 'pages.order.scanFacePayment'],
  [9, 'pages.order.studentCardPayment'],
]

export const commonDefaults = (): CommonSettings => ({
  machine_code: '',
  machine_type: '',
  machine_type_id: '',
  game_mode: false,
  recharge_mode: false,
  count_down: 300,
  pay_types: payWays.map(([code, name]) => ({ code, name, checked: false, shown: true, disabled: false })),
  pay_way_money: '',
  pay_money_limit: '',
  pay_face_value: [],
  showRefund: false,
  refund_money: 0,
  refund_coin: '',
  refund_money_pulse: '',
  password: '',
  openPwd: false,
  setPwd: '',
  machine_tax: '',
})

const unlessZero = (amount: Amount): Amount => (isOn(amount) ? amount : '')
/** Looks for the digit anywhere: "12" holds the codes 1 and 2. */
const holds = (codes: Joined, code: number) => String(codes).includes(String(code))

/** Applies what the machine's payment terminal supports. A single payment method can't be switched off. */
export function withTerminal(common: CommonSettings, terminal: TerminalRecord): CommonSettings {
  const supported = common.pay_types.filter(way => holds(terminal.pay_type, way.code))
  return {
    ...common,
    showRefund: isOn(terminal.rep_type),
    pay_types: common.pay_types.map(way => {
      const shown = supported.includes(way)
      const single = shown && supported.length === 1
      return { ...way, shown, checked: way.checked || single, disabled: single }
    }),
  }
}

/** Applies the loaded settings, and keeps all others. */
export function withParameters(common: CommonSettings, set: MachineParameterSet): CommonSettings {
  const bills = valuesOf(set.machine_remoney)
  const accepted = valuesOf(set.machine_ismoney)
  const change = Number(set.rep_type) || 0
  return {
    ...common,
    game_mode: Number(set.has_game) === 1,
    recharge_mode: Number(set.has_recharge) === 1,
    count_down: set.count_down,
    machine_tax: set.machine_tax ?? '',
    pay_types: common.pay_types.map(way => ({ ...way, checked: holds(set.pay_type, way.code) })),
    pay_face_value: bills.map(value => ({
      value,
      checked: bills.length === 1 || accepted.includes(value),
      disabled: bills.length === 1,
    })),
    pay_way_money: unlessZero(set.pay_set),
    pay_money_limit: unlessZero(set.max_bill),
    refund_money: change,
    refund_coin: change === 2 ? common.refund_coin : set.rep_set,
    refund_money_pulse: change === 1 ? common.refund_money_pulse : set.rep_set,
    password: String(set.pwd ?? ''),
    openPwd: isOn(set.is_pwd),
    setPwd: String(set.machine_rep_pwd || defaultReplenishPassword),
  }
}

/** The fields that are saved for one machine or several. */
export const commonFields = (common: CommonSettings) => ({
  gameSetup: Number(common.game_mode),
  recharge: Number(common.recharge_mode),
  countDown: common.count_down,
  setMachinePwd: Number(common.openPwd),
  machinePwd: common.password,
  machine_rep_pwd: common.setPwd,
  machine_tax: common.machine_tax,
})

/** The fields that are saved only for a single machine. */
export function moneyFields(common: CommonSettings) {
  const bills = common.pay_face_value.filter(bill => bill.checked).map(bill => bill.value)
  return {
    paymentSetup: common.pay_types
      .filter(way => way.checked)
      .map(way => way.code)
      .join(','),
    pulseMoney: common.pay_way_money,
    maxBill: common.pay_money_limit,
    rufund: common.refund_money,
    pulseMoneyRefund: [0, common.refund_coin, common.refund_money_pulse][common.refund_money] ?? 0,
    machine_roll: 2,
    machine_ismoney: bills.length ? bills.join(',') : null,
  }
}

/** The fields of `moneyFields`, with the loaded values. Keeps codes that the app doesn't know. */
export const moneyFieldsAsRead = (set: MachineParameterSet) => ({
  paymentSetup: set.pay_type,
  pulseMoney: set.pay_set,
  maxBill: set.max_bill,
  rufund: set.rep_type,
  pulseMoneyRefund: set.rep_set,
  machine_roll: 2,
  machine_ismoney: set.machine_ismoney,
})
