import { ref } from 'vue'
import { createMyRecipe } from '@/api/recipes'
import { allMachineDev, familyOf } from '@/deployment/devices'
import { t } from '@/language'
import { isOwner } from '@/session/permission'
import { plannedModels } from '@/shared/drinks/editors'
import { machineTypes } from '@/shared/machines/kinds'
import { useSave } from '@/shared/page/useSave'

export function useNewPlan() {
  const name = ref('')
  /** The position of the chosen model. */
  const chosen = ref(0)

  const { save, faults, maySave } = useSave({ may: isOwner })
  const confirm = () =>
    save({
      checks: () => [!name.value && { text: t('pages.recipe.planNameTip'), at: 'name' }],
      send: () => createMyRecipe({ machine_dev: allMachineDev[plannedModels[chosen.value]!], co_title: name.value }),
      makes: true,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
  return {
    name,
    models: plannedModels.map(model => machineTypes(familyOf(model), allMachineDev[model])),
    chosen,
    maySave,
    faults,
    confirm,
  }
}
