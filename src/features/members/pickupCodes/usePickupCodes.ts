import { computed, watch } from 'vue'
import { changeOfflineCard, offlineCardOrders } from '@/api/members'
import { mapped } from '@/api/operation'
import { phrase, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { machineDev } from '@/shared/machines/kinds'
import { machineRows } from '@/shared/machines/machineRows'
import { operatorMachines } from '@/shared/machines/machineSource'
import { afterSearch } from '@/shared/page/afterSearch'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useSave } from '@/shared/page/useSave'
import { pickupCode, type PickupCode } from './pickupCode'

/** A tap opens a code or, in batch mode, selects it to be voided. */
export function usePickupCodes() {
  const source = operatorMachines()
  void source.refresh()
  const list = usePagedList({
    filter: () => machineRows(['machine', 'place', 'group', 'family'], { source }),
    ask(text, state, { machine, place, group, family, model = 0 }) {
      const { dev, screen } = machineDev(family, model)
      return {
        state,
        keywords: text || undefined,
        machine_code: machine,
        machine_place_id: place,
        machine_group_id: group,
        is_screen: screen || undefined,
        machine_has_type: family,
        machine_has_dev: dev || undefined,
      }
    },
    load: async (page, asked) =>
      mapped(await offlineCardOrders({ ...asked, page }), ({ rows, count }) => ({ rows: rows.map(pickupCode), count })),
    endsOn: 10,
    idOf: code => code.id,
    keepsAll: () => batch.value,
  })
  onPageShow(() => void list.reload())

  const marks = useMarks<PickupCode>(code => code.id)
  const { batch, toggleBatch } = useBatch(marks)
  watch(list.tab, () => toggleBatch(false))
  /** The selected codes that pass the current filter. Only these are voided. */
  const marked = computed(() => list.rows.value.filter(marks.has))

  const isAllMarked = computed(() => marks.hasAll(list.rows.value))

  const { save } = useSave({ may: 'cardCouponInvalid', changed: () => list.reload({ changed: true }) })
  async function voidMarked() {
    const codes = marked.value
    const { done } = await save({
      checks: () => [!codes.length && phrase('tips.plaeseSelect', 'pages.market.pickUpCode')],
      question: { content: t('own.several.voidCodes', [codes.length]), cancelText: t('own.back') },
      danger: true,
      indicator: 'mask',
      moves: true,
      send: () => changeOfflineCard({ id: codes.map(({ code }) => code).join(',') }),
      done: t('pages.market.voidSuccess'),
    })
    if (done) marks.toggleAll(codes, false)
  }

  return {
    ...list,
    batch,
    toggleBatch,
    marks,
    isAllMarked,
    markAll: afterSearch(list.scroll, () => marks.toggleAll(list.rows.value, !isAllMarked.value)),
    marked,
    voidMarked: afterSearch(list.scroll, () => batch.value && voidMarked()),
    touch: (code: PickupCode) =>
      batch.value
        ? marks.toggle(code)
        : void nav.open(
            'managementItem_8/offlineCardDetail/offlineCardDetail',
            { orders_id: code.ordersId, type: code.ordersType },
            code,
          ),
  }
}
