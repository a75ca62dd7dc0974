import { delRecharge, getRechargeList, type RechargePlan } from '@/api/members'
import { matchesSearch } from '@/domain/search'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'

const on = 1
const paused = 2
const deleted = -1
export const isOn = ({ recharge_state }: RechargePlan): boolean => Number(recharge_state) === on

/** The plans by which members pay ahead and get a bonus. */
export function useRechargePlans() {
  const list = useWholeList<RechargePlan>({
    load: () => getRechargeList(),
    idOf: plan => plan.recharge_id,
    matches: (plan, text) => matchesSearch(plan.recharge_title, text),
    inTab: (plan, tab) => !tab || Number(plan.recharge_state) === [on, paused][tab - 1],
  })
  onPageShow(() => void list.reload())

  const changed = () => list.reload({ changed: true })
  const { save, maySave } = useSave({ may: 'rechargePlan', changed })
  const change = (plan: RechargePlan, recharge_state: number, question: string) =>
    save({
      // Pausing a plan that was deleted meanwhile would restore it.
      async reload() {
        const now = handedRow(plan, 'recharge_id', await getRechargeList())
        if (!now.ok && !now.lost) void changed()
        return now
      },
      called: plan.recharge_title,
      rows: [plan.recharge_id],
      question,
      danger: recharge_state !== on,
      indicator: true,
      send: () => delRecharge({ recharge_id: plan.recharge_id, recharge_state }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
    })
  const edit = (recharge_item?: RechargePlan) => nav.open('managementItem_7/addRecharge/addRecharge', { recharge_item })

  const { sheet, openerOf } = useRowActions<RechargePlan>(
    plan => plan.recharge_title,
    plan => [
      { title: t('common.edit'), run: () => edit(plan) },
      isOn(plan)
        ? {
            title: t('pages.advertisement.pause'),
            run: () => change(plan, paused, t('pages.refund.rechargePlanTip')),
          }
        : { title: t('pages.machine.enable'), run: () => change(plan, on, t('pages.refund.rechargePlanTip1')) },
      {
        title: t('common.delete'),
        danger: true,
        run: () => change(plan, deleted, t('pages.refund.rechargePlanTip2')),
      },
    ],
    row => row.recharge_id,
  )
  return { ...list, maySave, sheet, openerOf, add: () => edit() }
}
