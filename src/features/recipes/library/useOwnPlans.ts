import { ref } from 'vue'
import { changeMyRecipe, deleteMyRecipe, type RecipePlan } from '@/api/recipes'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { usePlans } from './usePlans'

export function useOwnPlans() {
  const list = usePlans()
  const { save, maySave } = useSave({ may: isOwner, changed: () => list.reload() })
  const change = ({ co_id, co_title }: RecipePlan, saving: Saving<void>) =>
    save({
      called: co_title,
      rows: [co_id],
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      ...saving,
    })

  const naming = ref<RecipePlan>()
  const saveName = () =>
    change(naming.value!, {
      checks: () => [!naming.value!.co_title && t('pages.recipe.planNameTip')],
      send() {
        const { co_id, co_dev, co_title } = naming.value!
        naming.value = undefined
        return changeMyRecipe({ co_id, machine_dev: co_dev, co_title })
      },
    })

  const { sheet, open } = useRowActions<RecipePlan>(
    plan => plan.co_title,
    plan => {
      const { co_id, co_dev, co_type } = plan
      return [
        maySave.value && { title: t('pages.recipe.editPlanName'), run: () => (naming.value = { ...plan }) },
        {
          title: t('pages.recipe.editRecipeList'),
          run: () =>
            nav.open('managementItem_20/myRecipe/myChannel', { recipe_id: co_id, col_dev: co_dev, col_type: co_type }),
        },
        maySave.value && {
          title: t('pages.recipe.copyToMachine'),
          run: () =>
            nav.open('managementItem_2/machineList/mikeTeaMachine', {
              copy_msg: { type: co_type, machine_dev: co_dev, machine_id: 0, col_id: co_id },
            }),
        },
        maySave.value && {
          title: t('common.delete'),
          danger: true,
          run: () =>
            change(plan, {
              question: t('pages.recipe.deletePlanTip'),
              danger: true,
              send: () => deleteMyRecipe({ co_id }),
            }),
        },
      ]
    },
    row => row.co_id,
  )
  return { ...list, maySave, naming, saveName, sheet, open }
}
