// The settings that differ between machine families.
import type { Amount } from '@/api/records'

/** The first and last hour. The period may span midnight. */
export interface Period {
  currentFirst: number
  currentLast: number
}
export const night: Period = { currentFirst: 23, currentLast: 9 }

export interface IceCreamSettings extends Period {
  openDisinfect: boolean
  /** The hour of disinfection. */
  currentTime: number
  /** 0 normal, 1 energy saving, 2 outdoor. */
  currentMode: number
  /** Saves energy during the period. */
  openEnergySaving: boolean
  /** From 0 to 4. */
  currentHardness: number
  /** The order in which the materials come out: 0 or 1. */
  currentOrder: number
  /** How long the machine dispenses each material. */
  material_down_time: { value: number; down_time: Amount }[]
  /** The number of mixes. */
  collocateNum: Amount
}
export const iceCreamDefaults = (): IceCreamSettings => ({
  ...night,
  openDisinfect: false,
  currentTime: 3,
  currentMode: 0,
  openEnergySaving: false,
  currentHardness: 0,
  currentOrder: 0,
  material_down_time: [1, 2, 3, 4, 5, 6].map(value => ({ value, down_time: 3 })),
  collocateNum: 1,
})

export interface JuiceSettings {
  openDisinfect: boolean
  /** The hour of disinfection. */
  currentTime: number
  openClean: boolean
  /** The unit of the cleaning interval: 1 cups, 2 minutes. */
  cleanMode: number
  clean_cup_num: Amount
  clean_min_num: Amount
  collectionTime: Amount
}
export const juiceDefaults = (): JuiceSettings => ({
  openDisinfect: false,
  currentTime: 3,
  openClean: false,
  cleanMode: 1,
  clean_cup_num: 5,
  clean_min_num: 5,
  collectionTime: 0,
})

export interface CarSettings extends Period {
  /** Minutes of disinfection after each return. */
  disinfect_time: Amount
  /** The lights are on during the period. */
  openLightMode: boolean
}
export const carDefaults = (): CarSettings => ({ ...night, disinfect_time: 15, openLightMode: false })

export interface PizzaSettings extends Period {
  /** For how many minutes a pizza is kept warm. */
  disinfect_time: Amount
  /** Keeps pizzas warm during the period. */
  openLightMode: boolean
  canDisinfect: boolean
  currentDisinfectFirst: number
  currentDisinfectLast: number
}
export const pizzaDefaults = (): PizzaSettings => ({
  ...night,
  disinfect_time: 100,
  openLightMode: false,
  canDisinfect: false,
  currentDisinfectFirst: night.currentFirst,
  currentDisinfectLast: night.currentLast,
})

const within = (typed: number, least: number, most: number) => Math.min(most, Math.max(least, typed))

/** Corrects a typed number that is out of range. */
export const corrected = {
  cleanCups: (typed: number): number => within(typed, 1, 99),
  cleanMinutes: (typed: number): number => within(typed, 5, 999),
  carDisinfection: (minutes: number): number => (minutes >= 0 && minutes <= 30 ? minutes : 30),
  pizzaDuration: (minutes: number): number => (minutes >= 0 && minutes <= 400 ? minutes : 0),
}
