import { inject, provide, type InjectionKey } from 'vue'
import type { Drink } from './drink'

const key: InjectionKey<Drink> = Symbol('drink')

/** Hands the drink of an editor to all its sections. */
export const provideDrink = (drink: Drink): void => provide(key, drink)
export const useDrink = (): Drink => inject(key)!
