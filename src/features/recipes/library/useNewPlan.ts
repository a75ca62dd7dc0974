import { toRefs } from 'vue'
import { createMyRecipe } from '@/api/recipes'
import { allMachineDev, familyOf } from '@/deployment/devices'
import { t } from '@/language'
import { isOwner } from '@/session/permission'
import { plannedModels } from '@/shared/drinks/editors'
import { machineTypes } from '@/shared/machines/kinds'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'

export function useNewPlan() {
  const form = useForm({ name: '', /** The index of the selected model. */ chosen: 0 })
  const { name, chosen } = toRefs(form.values)

  const { save, faults, maySave } = useSave({ form, called: () => name.value, may: isOwner })
  const confirm = () =>
    save({
      checks: () => [!name.value && { text: t('pages.recipe.planNameTip'), at: 'name' }],
      send: () => createMyRecipe({ machine_dev: allMachineDev[plannedModels[chosen.value]!], co_title: name.value }),
      creates: true,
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
