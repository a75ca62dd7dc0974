/*
 * Backs the page that selects a promotion's goods. Two sources load separately: the goods that the
 * server lists for the targets, and the cotton candies from `candyDrinks`. They are merged three
 * times: into the rows, into one load state, and into the set that selected ids are checked
 * against. Confirming hands the remaining ids to `choose`.
 */
import { computed, ref } from 'vue'
import { getCategoryList, getMachineGoods } from '@/api/goods'
import { mapped, orNone } from '@/api/operation'
import type { Id } from '@/api/records'
import { matchesSearch } from '@/domain/search'
import { t } from '@/language'
import { useIsOpen, usePageQuery } from '@/navigation/pageStack'
import { useMarks } from '@/shared/page/useMarks'
import { useReading } from '@/shared/page/useReading'
import { useWholeList } from '@/shared/page/useWholeList'
import { toast, useLoading } from '@/ui/notice'
import { usePromotionGoodsPick } from './pickPromotionGoods'
import { ranges } from '../ranges'
import { candyDrinks, idOf, type Offered } from './candyDrinks'

const matchesName = ({ goods_title, master_title }: Offered, text: string) =>
  [goods_title, master_title].some(title => matchesSearch(title, text))

/** The promotion's targets and goods, from the previous page or else from the address. */
function useRequested() {
  const query = usePageQuery()
  const { given, choose } = usePromotionGoodsPick()
  const ofCommunities = query.text('type') === 'community'
  // The ids are separated by commas: "3,7" becomes ["3", "7"].
  const ids = query.text(ofCommunities ? 'community_ids' : 'machine_ids')?.split(',') ?? []
  return {
    targets: given?.targets ?? { range: ofCommunities ? ranges.communities : ranges.machines, ids },
    goods: given?.goods ?? query.list<Id>('goods_ids') ?? [],
    choose,
  }
}

export function usePromotionGoods() {
  const { targets, goods, choose } = useRequested()
  const isOpen = useIsOpen()
  const loading = useLoading()
  const marks = useMarks<Offered>(idOf)
  marks.start(goods)

  const categories = useReading(() => orNone(getCategoryList(), []), { keeps: true })
  void categories.read()
  const titles = computed(() => [
    t('common.all'),
    ...(categories.value.value ?? []).map(({ cate_title }) => cate_title),
  ])

  const candy = candyDrinks(targets)
  const { status: candyStatus, read: readCandy } = useReading(candy.load)
  // Holds the latest reading, including one started by a retry, so that `confirm` waits for the
  // right one.
  let candyRead = readCandy()
  /** Whether the server has returned goods. If not, it may have refused, and selected goods may still be sold. */
  const hasGoods = ref(false)
  const list = useWholeList<Offered>({
    async load() {
      const answer = await getMachineGoods({ machine_id: targets.ids.join(), active_range: targets.range })
      hasGoods.value = answer.ok
      // Rows without an id are dropped, since marks go by id.
      return mapped(answer, sold => sold.filter(idOf))
    },
    matches: matchesName,
    // A category is an index into `titles`, and `goods_cate` is compared with the title there.
    // Index 0 is falsy and lets all goods through.
    inTab: ({ goods_cate }, category) => !category || String(goods_cate) === titles.value[category],
  })
  void list.reload()

  const rows = computed(() => {
    const { lastSearch, tab } = list
    // The list searches only its own goods, so the same search is applied to the drinks here.
    const drinks = candy.drinks.value.filter(drink => !lastSearch.value || matchesName(drink, lastSearch.value))
    return [...list.rows.value, ...(tab.value ? [] : drinks)] // drinks have no category
  })
  // Combines the load states of goods and drinks.
  const scroll = computed(() => {
    // The state of the goods wins until they are ready. If they are ready but there are no rows,
    // the state of the drinks counts: with no goods and drinks still loading, the page shows
    // loading rather than an empty list. As soon as there is a row, the page is ready and the
    // drinks only affect `loading` and `stopped`.
    const { status, stopped, ...others } = list.scroll.value
    const isReady = status === 'ready' && rows.value.length > 0
    return {
      ...others,
      status: isReady || status !== 'ready' ? status : candyStatus.value,
      loading: candyStatus.value === 'loading',
      stopped: stopped || candyStatus.value === 'failed',
      // Retries the goods if they are what failed or stopped, otherwise only the drinks.
      onRetry: () => void (status !== 'ready' || stopped ? list.reload() : (candyRead = readCandy())),
    }
  })

  /** The selected goods, without those that are known to be no longer sold. */
  const chosen = computed(() => {
    const all = new Set([...list.all.value, ...candy.drinks.value].map(one => String(idOf(one))))
    const isWhole = hasGoods.value && candy.isWhole()
    // An id is dropped only if both sources are complete. With 5 and 9 marked and only 5 on sale,
    // the result is 5; if either source is incomplete, both stay.
    return marks.ids.value.filter(id => !isWhole || all.has(id))
  })
  async function confirm() {
    // While drinks load, it isn't certain which marked ids are still sold, so `chosen` is read
    // only after the wait.
    if (marks.count.value && candyStatus.value === 'loading') {
      const end = loading(undefined, { mask: 'exceptBack' })
      await candyRead
      end()
      // The mask leaves the way back open, so the user may have left during the wait. Nothing may
      // be chosen then.
      if (!isOpen()) return
    }
    if (!chosen.value.length) return toast(t('pages.goods.goodsTip'), { duration: 2000 })
    choose(chosen.value)
  }

  return {
    rows,
    scroll,
    search: list.search,
    /** The categories. The first one means all. */
    titles,
    category: list.tab,
    isRead: list.isRead,
    marks,
    count: computed(() => chosen.value.length),
    confirm,
  }
}
