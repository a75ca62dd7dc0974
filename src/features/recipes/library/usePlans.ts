import { getCloudRecipe } from '@/api/recipes'
import type { Id } from '@/api/records'
import { allMachineDev } from '@/deployment/devices'
import { onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'

const { milkTeaType, coffeeType } = allMachineDev
/** The families of the library's tabs; 0: both. */
const families = [0, milkTeaType, coffeeType]
export const familyTabs = ['common.all', 'machine.milkTeaMachine', 'machine.coffeeMachine'] as const

/** The plans of a library: the operator's own, or with `agent_id` 0 the platform's. */
export function usePlans(agent_id?: Id) {
  const list = usePagedList({
    ask: (text, tab) => ({ type: families[tab], keywords: text || undefined }),
    load: (page, asked) => getCloudRecipe({ ...asked, page, agent_id }),
    endsOn: 20,
    idOf: plan => plan.co_id,
  })
  onPageShow(() => void list.reload())
  return list
}
