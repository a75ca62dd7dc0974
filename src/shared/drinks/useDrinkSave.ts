/*
 * Checks an edited drink, saves it and leads the user to errors. `confirm` gives `save` the
 * checks, a question about gaps and the caller's `send`. The checks and the question are
 * functions, so they see the drink as it is when `save` calls them. Faults in fields set `tab`,
 * while faults of lanes and levels are named in a dialog.
 */
import { ref, watch } from 'vue'
import type { Answer } from '@/api/operation'
import { phrase, t, listed } from '@/language'
import { checksOf } from '@/shared/page/formFault'
import { sweetnessNames, temperatureNames } from '../drinkLevels'
import { gapQuestion, lanesWithoutVolume, overflow } from './checks'
import type { Drink } from './drink'
import { goodsFault } from './goods'
import { laneTitle } from './texts'
import type { DrinkRecord } from './useDrinkRecord'

/**
 * Gathers everything that `overflow` reports into one dialog: lanes first, then temperatures, then
 * sweetnesses. A stored drink, if there is one, goes into the comparison.
 */
function overflowFault(drink: Drink, stored?: Drink) {
  const { addOns, temperatures, sweetnesses } = overflow(drink, stored)
  const named = [
    ...addOns.map(({ lane }) => laneTitle(lane)),
    ...temperatures.map(number => phrase('pages.machine.temperatureSet', '-', temperatureNames[number]!)),
    ...sweetnesses.map(number => phrase('pages.machine.sweetSet', '-', sweetnessNames[number]!)),
  ]
  if (!named.length) return undefined
  return { dialog: t('own.drink.reducesTooLittle', [listed(named)]) }
}

function volumeFault(drink: Drink) {
  // The set names a title once, even if several of the lanes found share it.
  const named = [...new Set(lanesWithoutVolume(drink).map(laneTitle))]
  return named.length > 0 && { dialog: t('own.drink.lacksVolume', [listed(named)]) }
}

/** Saves the drink of an editor. Bind `tab` to `DrinkEditor`: an error opens its tab. */
export function useDrinkSave({ drink, stored, readAfterFault, faults, save }: DrinkRecord) {
  const tab = ref(0)
  // Only the first tab, the goods, has fields with errors.
  watch(
    () => Object.values(faults).find(Boolean),
    fault => fault && (tab.value = 0),
  )

  // A refusal gets the general error text by default; `showServerMessage` leaves `refused` out
  // instead.
  async function confirm(send: () => Promise<Answer<void>>, { showServerMessage = false } = {}) {
    const { done } = await save({
      checks: () => [
        volumeFault(drink),
        overflowFault(drink, stored?.value),
        ...checksOf([goodsFault(drink.goods)]),
        !drink.recipe.cold_big.length && t('tips.operateError'), // the plan or machine has no ingredient lanes
      ],
      // Without a gap, the empty result is passed on untranslated, so there is nothing to ask.
      question() {
        const asked = gapQuestion(drink, stored?.value)
        return asked && t(asked)
      },
      indicator: 'mask',
      send,
      creates: !stored,
      done: t('tips.operateSuccess'),
      ...(!showServerMessage && { refused: t('tips.operateError') }),
      backAfter: 700,
    })
    // Checks the volumes again, because `save` says only that it wasn't done, not which check
    // stopped it. Other failures don't cause a new reading.
    if (!done && volumeFault(drink)) readAfterFault() // a colleague may have entered the volume
  }
  return { tab, confirm }
}
