import { addMyRecipeNew, type RecipePlan } from '@/api/recipes'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useMarks } from '@/shared/page/useMarks'
import { useSave } from '@/shared/page/useSave'
import { usePlans } from './usePlans'

/** The platform's plans, which the operator can copy to his library. */
export function useCloudPlans() {
  const list = usePlans(0)
  const marks = useMarks<RecipePlan>(plan => plan.co_id)
  const { save, maySave } = useSave({ may: isOwner })

  async function take() {
    const plans = marks.rows(list.rows.value)
    const ids = plans.map(({ co_id }) => co_id)
    const { done } = await save({
      rows: ids,
      checks: () => [!plans.length && t('pages.recipe.recipeTip')],
      send: () =>
        addMyRecipeNew({
          co_id: ids.join(),
          co_type: plans.map(({ co_type }) => co_type).join(),
        }),
      done: t('tips.addSuccess'),
      refused: t('tips.addError'),
      unknown: t('own.request.unknownIn', [t('menu.myRecipeLibrary')]),
      creates: ids,
    })
    // Otherwise the next copy would include these plans again.
    if (done) marks.toggleAll(plans, false)
  }

  const open = ({ co_id, co_dev, co_type }: RecipePlan) =>
    nav.open('managementItem_20/cloudRecipe/cloudChannel', { recipe_id: co_id, col_dev: co_dev, col_type: co_type })
  return { ...list, marks, maySave, take, open }
}
