import { computed, ref } from 'vue'
import { gameSetting, getMachineInit } from '@/api/machines'
import { chance, playsFor } from '@/domain/games'
import { typedNumber } from '@/domain/numbers'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'

/** What one play costs, how it can be paid, and whether a win is guaranteed after so much has been paid. */
export function useGameSettings() {
  const query = usePageQuery()
  const price = ref('10')
  const balancePay = ref(false)
  const guarantees = ref(false)
  const amount = ref('1000')
  const probability = ref('50')

  const { read, mayBeSaved, scroll } = useRecord(
    () => getMachineInit({ code: query.text('machine_code') }),
    ({ machine_game_total, machine_game_set, machine_game_price, machine_game_pay }) => {
      guarantees.value = Boolean(Number(machine_game_total))
      amount.value = guarantees.value ? String(machine_game_total) : ''
      probability.value = String(machine_game_set ?? '')
      price.value = String(machine_game_price ?? '')
      balancePay.value = Number(machine_game_pay) === 1
    },
  )

  const plays = computed(() => playsFor(typedNumber(amount.value) ?? 0, typedNumber(price.value)))
  const roundProbability = () => (probability.value = String(chance(typedNumber(probability.value))))

  const { save } = useSave()
  function confirm() {
    if (!mayBeSaved()) return
    const game_price = typedNumber(price.value)
    const game_total = typedNumber(amount.value)
    const game_set = typedNumber(probability.value)
    void save({
      checks: [
        game_price === undefined && t('own.gameSetting.playPriceTip'),
        guarantees.value && game_total === undefined && t('own.gameSetting.bottomAmountTip'),
        guarantees.value && !game_set && t('own.gameSetting.passProbabilityTip'),
      ],
      indicator: 'mask',
      send: () =>
        gameSetting({
          machine_id: query.text('machine_id'),
          game_total: guarantees.value ? game_total : undefined,
          game_set: guarantees.value ? game_set : undefined,
          game_price,
          game_pay: balancePay.value ? 1 : 0,
        }),
      done: t('tips.setSuccess'),
      refused: t('tips.setFail'),
      backAfter: 700,
    })
  }

  void read()
  return { price, balancePay, guarantees, amount, probability, roundProbability, plays, scroll, confirm }
}
