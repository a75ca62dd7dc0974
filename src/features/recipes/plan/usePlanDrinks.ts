import { changeStateCol, getCloudColDetail, getCloudColDetailNew, type PlanDrink } from '@/api/recipes'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { drinkStates, useDrinkActions } from '@/shared/drinks/useDrinkActions'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import type { Plan } from './usePlan'

/** The actions on a plan's drinks: on one or, in batch mode, on several. */
export function usePlanDrinks({ plan, drinks, isMilkTea }: Plan) {
  const editor = isMilkTea
    ? 'managementItem_20/channelDetail/colDetail'
    : 'managementItem_20/channelDetail/coffeeColDetail'
  const edit = (id?: PlanDrink['detail_id']) => nav.open(editor, { id, ...plan })

  const marks = useMarks<PlanDrink>(drink => drink.detail_id)
  const detail = isMilkTea ? getCloudColDetail.own : getCloudColDetailNew
  marks.follow(drinks, ({ detail_id }) => detail({ detail_id }))
  const { batch, toggleBatch } = useBatch(marks)
  const { sheet, open, change, maySave } = useDrinkActions<PlanDrink>({
    may: isOwner,
    idOf: drink => drink.detail_id,
    titleOf: drink => drink.title || drink.goods_title || '',
    isEnabled: drink => Number(drink.state) === drinkStates.enabled,
    edit: drink => edit(drink.detail_id),
    deleteQuestion: () => t('pages.recipe.deleteRecipeTip'),
    send: (detail_id, state) => changeStateCol({ detail_id, state }),
    changed(changed, state) {
      if (state === undefined || state === drinkStates.deleted) return void drinks.reload()
      marks.toggleAll(changed, false)
      const ids = changed.map(drink => drink.detail_id)
      drinks.change(drink => (ids.includes(drink.detail_id) ? { ...drink, state } : drink))
    },
  })

  return {
    sheet,
    maySave,
    marks,
    batch,
    toggleBatch,
    add: () => edit(),
    canOpen: ({ state }: PlanDrink) =>
      batch.value || Number(state) === drinkStates.enabled || Number(state) === drinkStates.disabled,
    open: (drink: PlanDrink) => (batch.value ? marks.toggle(drink) : open(drink)),
    enableMarked: () => change(marks.rows(drinks.rows.value), drinkStates.enabled),
    disableMarked: () => change(marks.rows(drinks.rows.value), drinkStates.disabled),
  }
}
