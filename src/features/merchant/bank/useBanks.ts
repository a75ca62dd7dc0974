import { computed } from 'vue'
import { get_bank_list, getBankList, getBranchList } from '@/api/merchant'
import { mapped, orElse } from '@/api/operation'
import { mentions } from '@/domain/search'
import { usePageQuery } from '@/navigation/pageStack'
import { useBankPick } from '@/shared/merchant/pickBank'
import { useWholeList } from '@/shared/page/useWholeList'

const ofBranches = 2
const aggregated = 1

/** Banks, or the branches of one in a city. One that is missing can be typed. */
export function useBanks() {
  const query = usePageQuery()
  const { choose } = useBankPick()

  async function ask() {
    if (query.number('bank_type') === ofBranches) {
      const branches = await getBranchList({
        province_id: query.text('province_id'),
        city_id: query.text('city_id'),
        bank_name: query.text('bank_name'),
      })
      return mapped(branches, all => all.map(({ name }) => name))
    }
    if (query.number('adapay') === aggregated)
      return mapped(await get_bank_list(), all => all.map(({ bankName }) => bankName))
    return mapped(await getBankList(), all => all.map(({ bank_name }) => bank_name))
  }
  const list = useWholeList({ load: () => orElse(ask(), []), matches: mentions })
  void list.reload()
  const typed = () => list.search.value.modelValue

  return {
    rows: list.rows,
    scroll: list.scroll,
    search: list.search,
    choose,
    /** No row matches. If the list has failed to load, the user must have typed something. */
    isMissing: computed(() => {
      const { face } = list.scroll.value
      return !list.rows.value.length && (face === 'ready' || (face === 'failed' && Boolean(typed())))
    }),
    chooseTyped: () => choose(typed()),
  }
}
