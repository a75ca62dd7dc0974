/*
 * Loads, edits and saves the price and the guaranteed win of one machine's game. `load` first
 * makes sure that the id and the code in the address name the same machine, and `fill` turns the
 * reply into form values. `confirm` checks these values and turns them back into numbers for the
 * request. The form's merge rules decide when two versions of a field count as equal.
 */
import { computed } from 'vue'
import { gameSetting, getMachineInit, type GameSettings } from '@/api/machines'
import { isNothing } from '@/api/oddReplies'
import type { Answer } from '@/api/operation'
import { playsFor } from '@/domain/games'
import { amountOf } from '@/domain/prices'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { namedMachine } from '@/shared/machines/namedMachine'
import { useEditor } from '@/shared/page/useEditor'
import { byAmount, byMeaning } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'

/** The defaults of a game that was never set up. */
const unset = {
  price: '10',
  balancePay: false,
  /** One field, so that a merge never mixes the guarantees of two people. */
  guarantee: { isOn: false, amount: '1000', probability: '50' },
}

/** Edits a machine's game, which may guarantee a win after a certain amount was paid. */
export function useGameSettings() {
  const query = usePageQuery()
  // Two guarantees that are off are equal whatever their other fields hold. Those that are on are
  // compared as numbers, so `50` equals `50.00`.
  const form = useForm(unset, {
    price: byAmount,
    guarantee: byMeaning(({ isOn, amount, probability }) => isOn && [amount, probability].map(Number)),
  })
  const { values } = form

  const machine_id = query.text('machine_id')
  async function load(): Promise<Answer<Partial<GameSettings>>> {
    // A failed lookup is returned as the answer of the load, and the settings aren't requested.
    const machine = await namedMachine(machine_id, query.text('machine_code'))
    return machine.ok ? getMachineInit({ code: machine.value.machine_code }) : machine
  }
  const { scroll, foot, faults, save } = useEditor({
    form,
    load,
    fill({ machine_game_total, machine_game_set, machine_game_price, machine_game_pay }) {
      // Defaults apply only if all three are missing. If just the price is stored, it is kept and
      // the guarantee is off.
      if ([machine_game_total, machine_game_set, machine_game_price].every(isNothing)) return unset
      // A stored amount of 0 means no guarantee, just like a missing one.
      const isOn = amountOf(machine_game_total) !== ''
      return {
        guarantee: {
          isOn,
          amount: isOn ? String(machine_game_total) : '',
          probability: String(machine_game_set ?? ''),
        },
        price: String(machine_game_price ?? ''),
        balancePay: Number(machine_game_pay) === 1,
      }
    },
    may: 'parameterSetting',
  })

  // Follows the typing: an amount of 1000 at a price of 3 gives 334 plays.
  const plays = computed(() => playsFor(Number(values.guarantee.amount), Number(values.price)))

  const confirm = () =>
    save({
      // The price is compared as text, so `0` passes and an empty field doesn't. The probability
      // is compared as a number, so `0` is refused too. Neither field of the guarantee is checked
      // while it is off.
      checks() {
        const { isOn, amount, probability } = values.guarantee
        return [
          !values.price && { text: t('own.gameSetting.playPriceTip'), at: 'price' },
          isOn && !amount && { text: t('own.gameSetting.bottomAmountTip'), at: 'amount' },
          isOn && !Number(probability) && { text: t('own.gameSetting.passProbabilityTip'), at: 'probability' },
        ]
      },
      indicator: 'mask',
      // While the guarantee is off, amount and probability stay undefined, which keeps them out of
      // the request.
      send: () =>
        gameSetting({
          machine_id,
          game_total: values.guarantee.isOn ? Number(values.guarantee.amount) : undefined,
          game_set: values.guarantee.isOn ? Number(values.guarantee.probability) : undefined,
          game_price: Number(values.price),
          game_pay: values.balancePay ? 1 : 0,
        }),
      done: t('tips.setSuccess'),
      refused: t('tips.setFail'),
      backAfter: 700,
    })

  return { values, plays, scroll, foot, faults, confirm }
}
