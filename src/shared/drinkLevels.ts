import type { TextKey } from '@/language'

/** The names of temperatures and sweetnesses. Orders and pick-up codes store the index. */
export const temperatureNames = [
  'pages.machine.normalIce',
  'pages.machine.moreIce',
  'pages.machine.lessIce',
  'pages.machine.noIce',
  'pages.machine.hotDrink',
] as const satisfies TextKey[]
export const sweetnessNames = [
  'pages.machine.normalSweet',
  'pages.machine.moreSweet',
  'pages.machine.lessSweet',
  'pages.machine.noSweet',
] as const satisfies TextKey[]
