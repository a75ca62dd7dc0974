import { computed } from 'vue'
import { gameSetting, getMachineInit } from '@/api/machines'
import { playsFor } from '@/domain/games'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'

/** What one play costs, how it can be paid, and whether a win is guaranteed after so much has been paid. */
export function useGameSettings() {
  const query = usePageQuery()
  const { values, take } = useForm({
    price: '10',
    balancePay: false,
    guarantees: false,
    amount: '1000',
    probability: '50',
  })

  const { canSave, scroll } = useEditedRecord({
    load: () => getMachineInit({ code: query.text('machine_code') }),
    fill({ machine_game_total, machine_game_set, machine_game_price, machine_game_pay }) {
      const guarantees = Boolean(Number(machine_game_total))
      take({
        guarantees,
        amount: guarantees ? String(machine_game_total) : '',
        probability: String(machine_game_set ?? ''),
        price: String(machine_game_price ?? ''),
        balancePay: Number(machine_game_pay) === 1,
      })
    },
  })

  const plays = computed(() => playsFor(Number(values.amount), Number(values.price)))

  const { save, faults, maySave } = useSave({ may: 'parameterSetting' })
  function confirm() {
    const { guarantees, balancePay, price, amount, probability } = values
    void save({
      checks: () => [
        !price && { text: t('own.gameSetting.playPriceTip'), at: 'price' },
        guarantees && !amount && { text: t('own.gameSetting.bottomAmountTip'), at: 'amount' },
        guarantees && !Number(probability) && { text: t('own.gameSetting.passProbabilityTip'), at: 'probability' },
      ],
      indicator: 'mask',
      send: () =>
        gameSetting({
          machine_id: query.text('machine_id'),
          game_total: guarantees ? Number(amount) : undefined,
          game_set: guarantees ? Number(probability) : undefined,
          game_price: Number(price),
          game_pay: balancePay ? 1 : 0,
        }),
      done: t('tips.setSuccess'),
      refused: t('tips.setFail'),
      backAfter: 700,
    })
  }

  return { values, plays, canSave, maySave, scroll, faults, confirm }
}
