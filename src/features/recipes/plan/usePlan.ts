import { computed, ref, watch } from 'vue'
import { getCloudChannel, type PlanDrink, type PlanLane } from '@/api/recipes'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { laneSections } from '@/shared/drinks/laneSections'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import { usePagedList } from '@/shared/page/usePagedList'
import { useWholeList } from '@/shared/page/useWholeList'
import { planEditor } from '../drink/planEditor'
import type { HandedLane } from '../lane/planLane'

/** What the plan in the page's address holds: lanes behind one tab, drinks behind the other; what shows is read anew. */
export function usePlan(context: 'plan' | 'cloud') {
  const query = usePageQuery()
  /** Milk teas and coffees have pages of their own. */
  const editor = planEditor(context, query)
  const { model, family, milkTea: isMilkTea } = editor
  const plan = { recipe_id: query.number('recipe_id') ?? 0, col_dev: model, col_type: family }
  const co_id = plan.recipe_id

  const lanes = useWholeList<PlanLane>({ load: () => getCloudChannel.lanes({ co_id }) })
  const sections = computed(() => {
    const rows = lanes.rows.value.map((lane): HandedLane => ({
      ...lane,
      goods_cover: goodsUrlFun(lane.goods_cover || lane.cover || ''),
      ...plan,
    }))
    return laneSections(editor, rows, lane => lane.channel_name)
  })
  const drinks = usePagedList<PlanDrink>({ load: page => getCloudChannel.drinks({ co_id, page }), endsOn: 20 })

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
        { title: t('pages.machine.fictitiousChannel'), items: sections.value.virtual },
      ]),
      scroll: lanes.scroll,
    },
    drinks,
    isMilkTea,
  }
}
export type Plan = ReturnType<typeof usePlan>
