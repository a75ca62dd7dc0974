import { ref } from 'vue'
import { createOfflineCard } from '@/api/members'
import { dayOf } from '@/domain/dates'
import { question, t } from '@/language'
import { trackUnsaved } from '@/navigation/unsaved'
import { useSave } from '@/shared/page/useSave'
import { contentOf, type CodeMachine } from './codeRules'
import { neverExpires } from './pickupCode'
import { useCodeDrinks } from './useCodeDrinks'
import { useCodeLanes } from './useCodeLanes'

export function useNewCode(machine: CodeMachine) {
  const drinks = contentOf(machine) === 'drinks' ? useCodeDrinks(machine) : undefined
  const lanes = drinks ? undefined : useCodeLanes(machine)
  const { tiles, scroll, order } = (drinks ?? lanes)!
  const validity = ref({ forever: false, /** '' is today. */ day: '' })
  trackUnsaved(() => Boolean(order()))

  // Refuses a second code for this machine while one is being created, or the goods could be given away twice.
  const { save, maySave } = useSave({
    may: 'cardCouponAdd',
    record: ['pickupCode', machine.code],
    called: () => machine.code,
  })
  function create() {
    const content = order()
    return save({
      checks: () => [!content && t('pages.goods.goodsTip')],
      question: question('pages.market.createCardCoupon'),
      indicator: 'mask',
      send: () =>
        createOfflineCard({
          code: machine.code,
          vali_time: validity.value.forever ? neverExpires : `${validity.value.day || dayOf()} 23:59:59`,
          ...content,
        }),
      done: t('tips.operateSuccess'),
      unknown: t('own.addOfflineCard.unknown'),
      moves: true,
      creates: true,
      backAfter: 700,
      backTo: 'managementItem_8/offlineCard/offlineCard',
    })
  }

  return { drinks, lanes, tiles, scroll, validity, create, maySave }
}
