/*
 * Hands one drink from a component down to its descendants through Vue's injection.
 */
import { inject, provide, type InjectionKey } from 'vue'
import type { Drink } from './drink'

const key: InjectionKey<Drink> = Symbol('drink')

export const provideDrink = (drink: Drink): void => provide(key, drink)
/**
 * Needs `provideDrink` in an ancestor; the `!` only silences the type.
 */
export const useDrink = (): Drink => inject(key)!
