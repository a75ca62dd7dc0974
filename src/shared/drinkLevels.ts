import type { TextKey } from '@/language'

/** Temperatures and sweetnesses by their numbers, in recipes, orders and codes alike. */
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
