import { ref } from 'vue'
import { createMyRecipe } from '@/api/recipes'
import { allMachineDev } from '@/deployment/devices'
import { t } from '@/language'
import { machineTypes } from '@/shared/machines/kinds'
import { useSave } from '@/shared/page/useSave'

const { milkTeaType, milkTeaI, milkTeaIII, milkTeaIV } = allMachineDev
const { coffeeType, coffeeI, coffeeII, coffeeV, coffeeVI, coffeeVII, coffeeVIII, coffeeIX, coffeeX } = allMachineDev
/** The models that an operator can make plans for. */
const models = [
  ...[milkTeaI, milkTeaIII, milkTeaIV].map(model => ({ family: milkTeaType, model })),
  ...[coffeeI, coffeeII, coffeeV, coffeeVI, coffeeVII, coffeeVIII, coffeeIX, coffeeX].map(model => ({
    family: coffeeType,
    model,
  })),
]

export function useNewPlan() {
  const name = ref('')
  /** The position of the chosen model. */
  const chosen = ref(0)

  const { save, faults } = useSave()
  const confirm = () =>
    save({
      checks: [!name.value && { text: t('pages.recipe.planNameTip'), at: 'name' }],
      send: () => createMyRecipe({ machine_dev: models[chosen.value]!.model, co_title: name.value }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
  return { name, models: models.map(({ family, model }) => machineTypes(family, model)), chosen, faults, confirm }
}
