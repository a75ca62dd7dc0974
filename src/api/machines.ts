import { type Answer, answered, form, inData, list, one, page, post, put, read, shaped, texts } from './operation'
import { aList, nullable, optional } from './oddReplies'
import type { Amount, Id, Joined } from './records'
import { request } from './request'

export interface MachineRecord {
  machine_id: Id
  /** The device id that users see. */
  machine_code: string
  machine_title: string
  /** The family. */
  machine_has_type: number
  /** The model. */
  machine_has_dev: number
  /** 1 with a screen, 2 without. */
  machine_has_screen: number
  /** 2 online, 1 offline. */
  machine_off_state: number
  machine_place_id: Id
  machine_group_id: Id
  machine_customer_id: Id
  /** 1: enough stock. */
  machine_is_warn?: number
  /** 1 normal, 0 abnormal. For a clerk, anything but 1 means that restocking orders are waiting. */
  machine_is_state?: number
}
/** All machines at once. `wx_os` is the `identity`: 1 the operator's machines, otherwise those of the `staff_id` in `agent_id`. */
export const getMachine = read('/nomall/wx/get_machine', 'agent_id! wx_os', list<MachineRecord>())

/** A machine in the paged list, where some fields have other names than in `MachineRecord`. */
export interface ListedMachine extends MachineRecord {
  machine_type: number
  machine_dev: number
  off_state: number
  machine_screen: number
  group_name: string
  /** The price of latte art. */
  stamp_price?: Amount
}
/** `machine_state`: 0 all, 2 online, 1 offline. An empty filter matches all machines. */
export const getMachineNew = read(
  '/new_admin/machine/device_list',
  'keyword machine_id machine_type machine_group machine_state agent_id page',
  shaped(page<ListedMachine>(), ({ rows, count }) => ({
    count,
    rows: rows.map(row => ({
      ...row,
      machine_has_type: row.machine_type,
      machine_has_dev: row.machine_dev,
      machine_off_state: row.off_state,
      machine_has_screen: row.machine_screen,
    })),
  })),
)
/** The machines that sell these goods of the library. */
export const getGoodsMachine = read('/nomall/goods/goods_machine', 'goods_id', list<MachineRecord>())
/** The self-pick-up machines that the community `nid` can use. Those it uses have `nid` as their `network_id`. */
export const getLatticeMachine = read(
  '/nomall/channel/self_list',
  'nid type=1',
  list<MachineRecord & { network_id: Id }>(),
)

export interface PlaceRecord {
  place_id: Id
  place_title: string
}
export const getPlaceList = read('/nomall/machine/machine_place_list', 'agent_id', list<PlaceRecord>())
/** Replaces a place's machines. `machine_id` joins their ids by commas, or is -1 for none. */
export const allocateMachinePlace = put('/nomall/machine/machine_place_join', 'place_id machine_id')

export interface GroupRecord {
  group_id: Id
  group_title: string
  /** Number of machines. */
  count: number
}
/** Sub-accounts pass -1 as `place_id`, the main account nothing. */
export const getMachineGroupList = read(
  '/nomall/machine/machine_group_list',
  'agent_id place_id',
  list<GroupRecord>('group_title'),
)
/** `group_id` 0 creates a group. */
export const changeMachineGroup = post('/nomall/machine/machine_group_create', 'agent_id group_id group_title')
export const delMachineGroup = post('/nomall/machine/machine_group_del', 'group_id')
/** Replaces a group's machines. `machine_id` is as for `allocateMachinePlace`. */
export const allocateMachineGroup = put('/nomall/machine/machine_group_join', 'group_id machine_id')
/** Replaces a community's self-pick-up machines. `detail` is the JSON of a list of records with a `machine_id`. */
export const bindLatticeMachine = put('/nomall/network/networkMachineSave', 'agent_id network_id detail')

/** Binds a machine to the operator by its scanned code. */
export const scanBindMachine = post('/nomall/template/machine_bind', 'agent_id code')

export interface MachineInfoRecord {
  machine_code: string
  machine_title: string
  /** 1 with a screen, 2 without. */
  machine_has_screen: number
  /** In percent. */
  machine_tax: Amount
  /** Which address applies: 1 `machine_address`, as the machine reports it, 2 `machine_street`, as typed. */
  machine_has_address: number
  machine_address: string
  machine_street: string
  machine_lng: Amount | null
  machine_lat: Amount | null
  machine_remark: string
  /** The freezer's temperature, in °C. */
  machine_temp: Amount
  /** The ids of its group, place and contact. 0: none. */
  machine_group_id: Id
  machine_place_id: Id
  machine_customer_id: Id
  /** Id and path of the picture with the payment code. 0: none. */
  machine_scan_pic: Id
  machine_scan_url: string
  /** The title on the machine's screen. */
  machine_show_title: string
  /** The versions of firmware and software. */
  machine_version: string
  machine_soft_version: string
}
const machinePath = '/nomall/machine/machine_select'
/** For pages that only show the machine. */
export const getMachineInfo = read(machinePath, 'machine_id', one<MachineInfoRecord>())
/** For pages that edit the machine: rejects an incomplete record. */
export const checkMachineMessage = read(
  machinePath,
  'machine_id',
  one<MachineInfoRecord>({
    machine_has_address: nullable(1),
    machine_group_id: optional(0),
    machine_place_id: optional(0),
    machine_customer_id: optional(0),
    machine_scan_pic: optional(0),
  }),
)
/**
 * `machine_id` may join several ids. Then omit `machine_title`, `machine_address` and `machine_remark`: each machine keeps its own.
 */
export const changeMachineMessage = put(
  '/nomall/machine/machine_edit',
  'machine_id machine_title machine_has_address machine_address machine_street machine_remark machine_group_id machine_place_id machine_customer_id machine_scan_pic machine_lng machine_lat machine_show_title machine_tax',
)

export interface MachineParameterSet {
  /** Games, and recharging at the machine. 1: on. */
  has_game: number
  has_recharge: number
  count_down: Amount
  machine_tax: Amount
  /** The codes of the enabled payment methods. */
  pay_type: Joined
  /** The bills that the acceptor supports, and those that are enabled. */
  machine_remoney: Joined
  machine_ismoney: Joined
  /** The value of one pulse from the coin acceptor, and the highest accepted bill. 0: not set. */
  pay_set: Amount
  max_bill: Amount
  /** Change: 0 none, 1 in coins, 2 in bills. `rep_set`: the value of one pulse to the dispenser. */
  rep_type: number
  rep_set: Amount
  /** The password for the machine's own menu. `is_pwd` 0: the menu asks for none. */
  pwd: string
  is_pwd: number
  /** The password for restocking. */
  machine_rep_pwd: string
  /** 0: off. */
  can_disinfect: number
  /**
   * Ice cream and juice: the hour of disinfection. Children's cars: the minutes of disinfection after each return. Pizza: the
   * minutes for which a pizza is kept warm.
   */
  disinfect_time: Amount
  /**
   * Ice cream: the work mode (0 normal, 1 energy saving, 3 outdoor), with ",2" to save energy during `type_time`. Children's cars:
   * "0,2" if the lights are on during `type_time`. Pizza: "1" if pizzas are kept warm during `type_time`.
   */
  type_set: Joined
  /** The first and last hour. */
  type_time: Joined
  /** Ice cream: the hardness, and the order in which its ingredients come out. -1: not set. */
  softness: number
  cream_out: number
  /** How long the machine dispenses each of the six ingredients. */
  cream_outtime: Joined
  /** The number of mixes that an ice-cream machine offers. */
  machine_collocation_num: number
  /** Cleaning: 0 off, 1 after `wash_set` cups, 2 after `wash_set` minutes. */
  wash_type: number
  wash_set: Amount
  /** How long a juice machine collects the juice. */
  juice_time: Amount
  /** Pizza machines: the first and last hour of disinfection. */
  disinfect_spot: Joined
}
export const getParaSetting = read(
  '/dev',
  'req_type:get_machine_set code',
  // A machine may lack some of these, but a reply without any is unusable.
  shaped(one<MachineParameterSet>({ is_pwd: nullable(0) }), set =>
    [set.has_game, set.has_recharge, set.count_down, set.pay_type].some(value => (value ?? '') !== '')
      ? set
      : undefined,
  ),
)
/** `code_list` joins the codes of all machines to change. The optional fields are for a single machine. */
export const changeParaSetting = put(
  '/dev',
  'req_type:gen_machine_set os:2 code code_list gameSetup recharge countDown paymentSetup? pulseMoney? maxBill? rufund? pulseMoneyRefund? setMachinePwd machinePwd machine_rep_pwd disinfect disindectTime powerSaveMode powerSaveTime softness outOrder outFoodTimeList machine_collocation_num wash_type wash_set juice_time machine_roll? machine_ismoney? disinfectSpot? machine_tax',
)

/** A machine's payment terminal. */
export interface TerminalRecord {
  /** The codes of the supported payment methods. */
  pay_type: Joined
  /** 0: no lock. */
  machine_has_lock: number
  /** 0: can't give change. */
  rep_type: number
}
export const getMachineTerminal = read('/dev', 'req_type:get_terminal_set code', one<TerminalRecord>())

export interface GameSettings {
  /** A win is guaranteed once this amount has been paid. 0: never. */
  machine_game_total: Amount
  /** The chance to win, in percent. */
  machine_game_set: Amount
  machine_game_price: Amount
  /** 1: members may pay with their balance. */
  machine_game_pay: Amount
}
/** Empty until the games are set up. */
export const getMachineInit = read(
  '/dev',
  'req_type:init code',
  inData(
    form<GameSettings>({
      machine_game_total: optional(''),
      machine_game_set: optional(''),
      machine_game_price: optional(''),
      machine_game_pay: optional(0),
    }),
  ),
)
export const gameSetting = put('/nomall/game/set', 'machine_id game_total game_set game_price game_pay')

/**
 * `type`: 1 restarts the app, 2 the system, 3 clears the memory, 4 the balance, 5 updates the firmware, 6 opens the lock, 8 pauses.
 */
export const remoteControlMachine = post('/nomall/machine/machine_remote_control', 'code channel_name type')

interface RemoteGoods {
  code: string
  /** The displayed numbers of the lanes. */
  channel_name: Joined | null
  /** One entry per lane. Null for juice machines. */
  shopp_arr: { channel_id: Id; goods_id: Id; goods_num?: number }[] | null
  goods_num: number | null
}
/** Dispenses goods immediately. Sent as JSON, because it contains a list. */
export const remoteOutGoods = ({ code, channel_name, shopp_arr, goods_num }: RemoteGoods): Promise<Answer<void>> =>
  answered(
    request({
      url: '/nomall/machine/machine_remote_control',
      method: 'POST',
      header: { 'Content-Type': 'application/json' },
      data: { code, channel_name, type: 7, shopp_arr, style: 1, goods_num },
    }),
  )

/** Pictures and a video of a machine's installation. */
export const getMachineProgress = read('/new_admin/machine/progress_list', 'machine_code', texts())
/** `machine_progress` joins ten pictures and the video by commas. Missing files are empty. */
export const updateMachineProgress = put('/new_admin/machine/progress_save', 'machine_code machine_progress')

// Unused from here on
/** The operator's machine families. `y` lists the sub-types of each. */
export const getMachineType = read('/nomall/wx/get_type', 'agent_id', list<{ y: number[] }>({ y: aList }))
export const changePlace = post(
  '/nomall/machine/machine_place_create',
  'agent_id place_id place_title place_industry place_address place_street place_pic place_name place_mobile place_remark place_lng place_lat',
)
export const delPlace = post('/nomall/machine/machine_place_del', 'place_id')
/** Unlocks a children's car. */
export const remoteControlMachine2 = post('/nomall/car/openCar', 'machine_code channel_name type:02 openid')
/** Updates the firmware of a machine without a screen. */
export const upMachine = post('/up', 'code')
