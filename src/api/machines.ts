import { type Answer, answered, form, inData, list, one, page, post, put, read, shaped, texts } from './operation'
import { aList, nullable, optional } from './oddReplies'
import type { Amount, Id, Joined } from './records'
import { request } from './request'

export interface MachineRecord {
  machine_id: Id
  /** The device id that the user sees. */
  machine_code: string
  machine_title: string
  /** The family's code. */
  machine_has_type: number
  /** The model's id. */
  machine_has_dev: number
  /** 1 with a screen, 2 without. */
  machine_has_screen: number
  /** 2 online, 1 offline. */
  machine_off_state: number
  machine_place_id: Id
  machine_group_id: Id
  machine_customer_id: Id
  /** 1: enough in stock. */
  machine_is_warn?: number
  /** 1: normal; a clerk sees by it whether restocking orders wait. */
  machine_is_state?: number
}
/** Every machine at once; state 0: there are none. A clerk (`wx_os` 2) sends his `staff_id` as `agent_id`. */
export const getMachine = read('/nomall/wx/get_machine', 'agent_id! wx_os', list<MachineRecord>())

/** A machine as the list that comes page by page gives it, under the names of all other lists too. */
export interface ListedMachine extends MachineRecord {
  machine_type: number
  machine_dev: number
  off_state: number
  machine_screen: number
  group_name: string
  /** What a picture on the foam costs. */
  stamp_price?: Amount
}
/** `machine_state`: 0 all, 2 online, 1 offline; the other choices are empty for all. */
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
/** The machines that sell a goods of the library. */
export const getGoodsMachine = read('/nomall/goods/goods_machine', 'goods_id', list<MachineRecord>())
/** The self-pick-up machines that can serve the community `nid`; those that do carry its id as `network_id`. */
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
/** Gives a place exactly these machines: their ids joined by commas, -1 for none. Groups, too, are given theirs so. */
export const allocateMachinePlace = put('/nomall/machine/machine_place_join', 'place_id machine_id')

export interface GroupRecord {
  group_id: Id
  group_title: string
  /** How many machines it has. */
  count: number
}
/** `place_id` is -1 for a sub-account. */
export const getMachineGroupList = read(
  '/nomall/machine/machine_group_list',
  'agent_id place_id',
  list<GroupRecord>('group_title'),
)
/** `group_id` 0 creates one. */
export const changeMachineGroup = post('/nomall/machine/machine_group_create', 'agent_id group_id group_title')
export const delMachineGroup = post('/nomall/machine/machine_group_del', 'group_id')
export const allocateMachineGroup = put('/nomall/machine/machine_group_join', 'group_id machine_id')
/** `detail` is the JSON text of a list with a record of `machine_id` for each machine. */
export const bindLatticeMachine = put('/nomall/network/networkMachineSave', 'agent_id network_id detail')

/** Binds the machine whose code was scanned to the operator. */
export const scanBindMachine = post('/nomall/template/machine_bind', 'agent_id code')

/** What the platform keeps about one machine, for its editor. */
export interface MachineInfoRecord {
  machine_code: string
  machine_title: string
  /** 1 with a screen, 2 without. */
  machine_has_screen: number
  /** In percent. */
  machine_tax: Amount
  /** 1: the address that the machine reported holds; 2: the operator's. */
  machine_has_address: number
  machine_address: string
  /** The operator's address. */
  machine_street: string
  machine_lng: Amount | null
  machine_lat: Amount | null
  machine_remark: string
  /** Of the freezer, in degrees Celsius. */
  machine_temp: Amount
  /** 0: none; so with the place and the contact. */
  machine_group_id: Id
  machine_place_id: Id
  machine_customer_id: Id
  /** Id and path of the picture with its payment code; 0: none. */
  machine_scan_pic: Id
  machine_scan_url: string
  /** The title that the machine itself shows. */
  machine_show_title: string
  /** Firmware. */
  machine_version: string
  machine_soft_version: string
}
const machinePath = '/nomall/machine/machine_select'
/** One machine, for who changes nothing of this. */
export const getMachineInfo = read(machinePath, 'machine_id', one<MachineInfoRecord>())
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
/** Of several machines at once, named by their joined ids, name, reported address and remark stay as they are. */
export const changeMachineMessage = put(
  '/nomall/machine/machine_edit',
  'machine_id machine_title machine_has_address machine_address machine_street machine_remark machine_group_id machine_place_id machine_customer_id machine_scan_pic machine_lng machine_lat machine_show_title machine_tax',
)

/** The parameters that a machine runs by. */
export interface MachineParameterSet {
  /** 1: on; so with recharging. */
  has_game: number
  has_recharge: number
  count_down: Amount
  machine_tax: Amount
  /** The codes of the ways to pay that are on. */
  pay_type: Joined
  /** The face values that the bill acceptor can take, and those that it may take. */
  machine_remoney: Joined
  machine_ismoney: Joined
  /** Amount of one coin pulse, and the limit for bills; 0: none. */
  pay_set: Amount
  max_bill: Amount
  /** How change is given: 0 not at all, 1 in coins, 2 in bills; and the amount of its pulse. */
  rep_type: number
  rep_set: Amount
  pwd: string
  /** 0: the machine asks for no password. */
  is_pwd: number
  machine_rep_pwd: string
  can_disinfect: number
  disinfect_time: Amount
  /** Two values each, which mean something else in every family. */
  type_set: Joined
  type_time: Joined
  /** Of ice cream; -1: not set. */
  softness: number
  cream_out: number
  /** How long each of the six materials runs. */
  cream_outtime: Joined
  machine_collocation_num: number
  /** 0 off, 1 after so many cups, 2 after so many minutes. */
  wash_type: number
  wash_set: Amount
  juice_time: Amount
  /** First and last hour of disinfection. */
  disinfect_spot: Joined
}
export const getParaSetting = read(
  '/dev',
  'req_type:get_machine_set code',
  // Each machine may lack some; without any of these nothing came.
  shaped(one<MachineParameterSet>({ is_pwd: nullable(0) }), set =>
    [set.has_game, set.has_recharge, set.count_down, set.pay_type].some(value => (value ?? '') !== '')
      ? set
      : undefined,
  ),
)
/** `code_list` names all machines that get the parameters; what may be left out is for one machine alone. */
export const changeParaSetting = put(
  '/dev',
  'req_type:gen_machine_set os:2 code code_list gameSetup recharge countDown paymentSetup? pulseMoney? maxBill? rufund? pulseMoneyRefund? setMachinePwd machinePwd machine_rep_pwd disinfect disindectTime powerSaveMode powerSaveTime softness outOrder outFoodTimeList machine_collocation_num wash_type wash_set juice_time machine_roll? machine_ismoney? disinfectSpot? machine_tax',
)

/** What a machine's terminal can do. */
export interface TerminalRecord {
  /** The codes of the ways to pay that it supports. */
  pay_type: Joined
  /** 0: there is no lock. */
  machine_has_lock: number
  /** 0: it can't give change. */
  rep_type: number
}
export const getMachineTerminal = read('/dev', 'req_type:get_terminal_set code', one<TerminalRecord>())

export interface GameSettings {
  /** The amount that guarantees a win; 0: none does. */
  machine_game_total: Amount
  /** The chance to win, in percent. */
  machine_game_set: Amount
  /** Of one play. */
  machine_game_price: Amount
  /** 1: a member's balance may pay. */
  machine_game_pay: Amount
}
/** Nobody may have set any of it yet. */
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
 * `type`: 1 restart the app, 2 restart the system, 3 clear the memory, 4 clear the balance, 5 update the firmware, 6 open
 * the lock, 8 pause use.
 */
export const remoteControlMachine = post('/nomall/machine/machine_remote_control', 'code channel_name type')

interface RemoteGoods {
  code: string
  /** The display numbers of the lanes. */
  channel_name: Joined | null
  /** One entry a lane; null where the machine has but one goods. */
  shopp_arr: { channel_id: Id; goods_id: Id; goods_num?: number }[] | null
  goods_num: number | null
}
/** Lets a machine give out goods at once. The one operation that travels as JSON: it holds a list. */
export const remoteOutGoods = ({ code, channel_name, shopp_arr, goods_num }: RemoteGoods): Promise<Answer<void>> =>
  answered(
    request({
      url: '/nomall/machine/machine_remote_control',
      method: 'POST',
      header: { 'Content-Type': 'application/json' },
      data: { code, channel_name, type: 7, shopp_arr, style: 1, goods_num },
    }),
  )

/** The paths of the pictures and the video that show a machine's installation. */
export const getMachineProgress = read('/new_admin/machine/progress_list', 'machine_code', texts())
/** `machine_progress`: ten pictures and the video, joined by commas; a place without a file is empty. */
export const updateMachineProgress = put('/new_admin/machine/progress_save', 'machine_code machine_progress')

// No page starts what follows
/** The families that the operator has machines of; `y` lists the sub-types. */
export const getMachineType = read('/nomall/wx/get_type', 'agent_id', list<{ y: number[] }>({ y: aList }))
export const changePlace = post(
  '/nomall/machine/machine_place_create',
  'agent_id place_id place_title place_industry place_address place_street place_pic place_name place_mobile place_remark place_lng place_lat',
)
export const delPlace = post('/nomall/machine/machine_place_del', 'place_id')
/** Opens the lock of a children's car. */
export const remoteControlMachine2 = post('/nomall/car/openCar', 'machine_code channel_name type:02 openid')
/** Updates the firmware of a machine without a screen. */
export const upMachine = post('/up', 'code')
