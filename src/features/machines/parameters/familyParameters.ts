// Converts between the server's parameters, explained at `MachineParameterSet`, and the settings of each machine family.
import type { MachineParameterSet } from '@/api/machines'
import type { Amount, Joined } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { typedNumber } from '@/domain/numbers'
import { amountOf } from '@/domain/prices'
import {
  iceCreamDefaults,
  juiceDefaults,
  night,
  type CarSettings,
  type IceCreamSettings,
  type JuiceSettings,
  type Period,
  type PizzaSettings,
} from './familySettings'
import { isOn, valuesOf } from './serverValues'

const { iceCreamType, juiceType, shareCarType, pizzaType } = machineFamilies

/** Most families have no settings of their own. */
export interface MachineConfig {
  /**
   * `configFrom` fills at most one of these four, chosen by the family.
   */
  iceCreamMsg?: IceCreamSettings
  juiceMsg?: JuiceSettings
  carMsg?: CarSettings
  pizzaMsg?: PizzaSettings
}

/**
 * Only null and undefined fall back to `usual`, so a 0 that `typedNumber` returns is kept.
 */
const numberOr = (usual: number, value: Amount | undefined): number => typedNumber(value ?? '') ?? usual
/**
 * Reads a pair of hours: "23,9" gives 23 and 9. Each half that is missing takes its own default
 * from `night`.
 */
const hours = (text: Joined): Period => {
  const [first, last] = valuesOf(text)
  return { currentFirst: numberOr(night.currentFirst, first), currentLast: numberOr(night.currentLast, last) }
}

/** The number of the outdoor mode, on the server and in `IceCreamSettings`. */
const outdoor = { sent: 3, shown: 2 }

function iceCreamFrom(set: MachineParameterSet): IceCreamSettings {
  const usual = iceCreamDefaults()
  // `type_set` holds the mode and then the energy saving: "3,2" is outdoor, shown as mode 2, with
  // saving on. Without a second part `Number(undefined)` is NaN, so saving is off.
  const [mode, saving] = valuesOf(set.type_set)
  const times = valuesOf(set.cream_outtime)
  const workMode = numberOr(usual.currentMode, mode)
  // `Math.max` turns a hardness of -1, which is sent for families without this setting, into 0.
  // Down times belong to the materials by position, and one that comes out as 0 is replaced by the
  // usual time.
  return {
    ...hours(set.type_time),
    openDisinfect: isOn(set.can_disinfect),
    currentTime: numberOr(usual.currentTime, set.disinfect_time),
    currentMode: workMode === outdoor.sent ? outdoor.shown : workMode,
    openEnergySaving: Number(saving) === 2,
    currentHardness: Math.max(0, numberOr(usual.currentHardness, set.softness)),
    currentOrder: Math.max(0, numberOr(usual.currentOrder, set.cream_out)),
    material_down_time: usual.material_down_time.map(({ value, down_time }, at) => ({
      value,
      down_time: amountOf(times[at]) || down_time,
    })),
    collocateNum: amountOf(set.machine_collocation_num, usual.collocateNum),
  }
}

/**
 * `wash_set` is one number with two meanings: with `wash_type` 1 it goes to `clean_cup_num`, with
 * 2 to `clean_min_num`. The other field gets its default, so the form has a value ready if the
 * user changes the mode. With type 0 cleaning is off and both are defaults.
 */
function juiceFrom(set: MachineParameterSet): JuiceSettings {
  const usual = juiceDefaults()
  const cleans = Number(set.wash_type)
  return {
    openDisinfect: isOn(set.can_disinfect),
    currentTime: numberOr(usual.currentTime, set.disinfect_time),
    openClean: isOn(cleans),
    cleanMode: cleans || usual.cleanMode,
    clean_cup_num: cleans === 1 ? set.wash_set : usual.clean_cup_num,
    clean_min_num: cleans === 2 ? set.wash_set : usual.clean_min_num,
    collectionTime: set.juice_time,
  }
}

/**
 * The light mode is the second part of `type_set` here: "0,2" is on, "0" is off.
 */
const carFrom = (set: MachineParameterSet): CarSettings => ({
  ...hours(set.type_time),
  disinfect_time: set.disinfect_time,
  openLightMode: Number(valuesOf(set.type_set)[1]) === 2,
})

/**
 * Unlike for cars, the light mode is the first part of `type_set`, and 1 means on. There are two
 * periods, so the one for disinfection is copied to names of its own; spreading it too would
 * overwrite the first.
 */
function pizzaFrom(set: MachineParameterSet): PizzaSettings {
  const disinfects = hours(set.disinfect_spot)
  return {
    ...hours(set.type_time),
    disinfect_time: set.disinfect_time,
    openLightMode: Number(valuesOf(set.type_set)[0]) === 1,
    canDisinfect: isOn(set.can_disinfect),
    currentDisinfectFirst: disinfects.currentFirst,
    currentDisinfectLast: disinfects.currentLast,
  }
}

const configs: Partial<Record<number, (set: MachineParameterSet) => MachineConfig>> = {
  [iceCreamType]: set => ({ iceCreamMsg: iceCreamFrom(set) }),
  [juiceType]: set => ({ juiceMsg: juiceFrom(set) }),
  [shareCarType]: set => ({ carMsg: carFrom(set) }),
  [pizzaType]: set => ({ pizzaMsg: pizzaFrom(set) }),
}
/**
 * A family that isn't in `configs` gives an empty object, for which `familyFields` returns the
 * values of `without` unchanged.
 */
export const configFrom = (family: number, set: MachineParameterSet): MachineConfig => configs[family]?.(set) ?? {}

/** The values of settings that the family doesn't have. */
const without = {
  disinfect: 0,
  disindectTime: 3 as Amount,
  powerSaveMode: '0,2',
  powerSaveTime: '23,9',
  softness: -1,
  outOrder: 0,
  outFoodTimeList: '',
  machine_collocation_num: 0 as Amount,
  wash_type: 0,
  wash_set: 0 as Amount,
  juice_time: 0 as Amount,
  disinfectSpot: null as string | null,
}
/**
 * The functions below return parts of this type, so a new field needs its neutral value in
 * `without` first.
 */
type FamilyFields = typeof without

/**
 * The reverse of `hours`: 23 and 9 become "23,9".
 */
const period = ({ currentFirst, currentLast }: Period) => `${currentFirst},${currentLast}`

/**
 * Undoes `iceCreamFrom`. Shown mode 2 goes out as 3, and saving adds a second part: outdoor gives
 * "3,2" with saving and "3" without. The number must become text before the addition. Down times
 * are joined in the order of the materials, which is how they are read back.
 */
const iceCreamFields = (ice: IceCreamSettings): Partial<FamilyFields> => ({
  disinfect: Number(ice.openDisinfect),
  disindectTime: ice.currentTime,
  powerSaveMode:
    String(ice.currentMode === outdoor.shown ? outdoor.sent : ice.currentMode) + (ice.openEnergySaving ? ',2' : ''),
  powerSaveTime: period(ice),
  softness: ice.currentHardness,
  outOrder: ice.currentOrder,
  outFoodTimeList: ice.material_down_time.map(material => material.down_time).join(','),
  machine_collocation_num: ice.collocateNum,
})

/**
 * With cleaning off the spread adds nothing, so `wash_type` and `wash_set` keep their 0 from
 * `without` and the numbers in the form aren't sent. With cleaning on, mode 1 sends the cups,
 * otherwise the minutes are sent.
 */
const juiceFields = (juice: JuiceSettings): Partial<FamilyFields> => ({
  disinfect: Number(juice.openDisinfect),
  disindectTime: juice.currentTime,
  ...(juice.openClean && {
    wash_type: juice.cleanMode,
    wash_set: juice.cleanMode === 1 ? juice.clean_cup_num : juice.clean_min_num,
  }),
  juice_time: juice.collectionTime,
})

/**
 * `CarSettings` gets no switch for disinfection from `carFrom`, so it is sent as on.
 */
const carFields = (car: CarSettings): Partial<FamilyFields> => ({
  disinfect: 1,
  disindectTime: car.disinfect_time,
  powerSaveMode: car.openLightMode ? '0,2' : '0',
  powerSaveTime: period(car),
})

/**
 * Mirrors `pizzaFrom`: the light mode is the only part of `powerSaveMode`, and the second period
 * goes out in `disinfectSpot`.
 */
const pizzaFields = (pizza: PizzaSettings): Partial<FamilyFields> => ({
  disinfect: Number(pizza.canDisinfect),
  disindectTime: pizza.disinfect_time,
  powerSaveMode: pizza.openLightMode ? '1' : '0',
  powerSaveTime: period(pizza),
  disinfectSpot: `${pizza.currentDisinfectFirst},${pizza.currentDisinfectLast}`,
})

/**
 * `without` comes first so that the family's own values replace it. Settings that are undefined
 * add nothing, so the result has all fields for each family. For ice cream, `juice_time` stays 0
 * and `disinfectSpot` null.
 */
export const familyFields = ({ iceCreamMsg, juiceMsg, carMsg, pizzaMsg }: MachineConfig): FamilyFields => ({
  ...without,
  ...(iceCreamMsg && iceCreamFields(iceCreamMsg)),
  ...(juiceMsg && juiceFields(juiceMsg)),
  ...(carMsg && carFields(carMsg)),
  ...(pizzaMsg && pizzaFields(pizzaMsg)),
})

/** The fields of `familyFields`, with the loaded values. */
export const familyFieldsAsRead = (set: MachineParameterSet) => ({
  disinfect: set.can_disinfect ?? without.disinfect,
  disindectTime: set.disinfect_time ?? without.disindectTime,
  powerSaveMode: set.type_set ?? without.powerSaveMode,
  powerSaveTime: set.type_time ?? without.powerSaveTime,
  softness: set.softness ?? without.softness,
  outOrder: set.cream_out ?? without.outOrder,
  outFoodTimeList: set.cream_outtime ?? without.outFoodTimeList,
  machine_collocation_num: set.machine_collocation_num ?? without.machine_collocation_num,
  wash_type: set.wash_type ?? without.wash_type,
  wash_set: set.wash_set ?? without.wash_set,
  juice_time: set.juice_time ?? without.juice_time,
  disinfectSpot: set.disinfect_spot ?? without.disinfectSpot,
})
