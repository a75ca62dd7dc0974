import { computed, ref, watch } from 'vue'
import { getCloudChannel, type PlanDrink, type PlanLane } from '@/api/recipes'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { laneSections } from '@/shared/drinks/laneSections'
import { usePagedList } from '@/shared/page/usePagedList'
import { useWholeList } from '@/shared/page/useWholeList'
import { planEditor } from '../drink/planEditor'
import { withPlan } from '../lane/planLane'

/** The lanes and drinks of the plan in the page's address. Each tab reloads when it is shown. */
export function usePlan(context: 'plan' | 'cloud') {
  const query = usePageQuery()
  const editor = planEditor(context, query)
  const { model, family, milkTea: isMilkTea } = editor
  const plan = { recipe_id: query.number('recipe_id') ?? 0, col_dev: model, col_type: family }
  const co_id = plan.recipe_id

  const lanes = useWholeList<PlanLane>({ load: () => getCloudChannel.lanes({ co_id }) })
  const sections = computed(() => laneSections(editor, withPlan(lanes.rows.value, plan), lane => lane.channel_name))
  const drinks = usePagedList<PlanDrink>({
    load: page => getCloudChannel.drinks({ co_id, page }),
    endsOn: 20,
    idOf: drink => drink.detail_id,
  })

  const tab = ref(0)
  const read = () => void (tab.value ? drinks : lanes).reload()
  onPageShow(read)
  watch(tab, read)

  return {
    plan,
    tab,
    tabs: computed(() => [t('operate.channelList'), t('operate.recipeList')]),
    lanes: {
      sections,
      groups: computed(() => [
        { items: sections.value.real },
        // Virtual lanes: drinks refer to them, but the machine lacks them.
        { title: t('pages.machine.fictitiousChannel'), items: sections.value.virtual },
      ]),
      scroll: lanes.scroll,
    },
    drinks,
    isMilkTea,
  }
}
export type Plan = ReturnType<typeof usePlan>
