import { computed } from 'vue'
import { get_bank_list, getBankList, getBranchList } from '@/api/merchant'
import { mapped, orElse } from '@/api/operation'
import { matchesSearch } from '@/domain/search'
import { usePageQuery } from '@/navigation/pageStack'
import { useBankPick } from '@/shared/merchant/pickBank'
import { useWholeList } from '@/shared/page/useWholeList'

const ofBranches = 2
const aggregated = 1

/** Lists banks, or the branches of a bank in a city. The user can type one that is missing. */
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
  const list = useWholeList({ load: () => orElse(ask(), []), matches: matchesSearch })
  void list.reload()
  const typed = () => list.search.value.modelValue

  return {
    rows: list.rows,
    scroll: list.scroll,
    search: list.search,
    choose,
    /** Whether the user can choose the text that he has typed: if no bank matches it, or if the banks have failed to load. */
    mayChooseTyped: computed(
      () => !list.rows.value.length && list.scroll.value.status !== 'loading' && Boolean(typed()),
    ),
    chooseTyped: () => choose(typed()),
  }
}
