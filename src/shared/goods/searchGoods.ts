import { ref, type Ref } from 'vue'
import { deepClone } from '@/domain/records'

interface Goods {
  goods_title?: string | null
  master_title?: string | null
  /** The title of its category. */
  goods_cate?: string | number | null
}

/**
 * Chooses among loaded goods, by category or by text; each choice starts from all of them. The shown rows are copies, so
 * marks on them end with the next choice. `search_arr` holds the categories, "all" first.
 */
export function searchGoods<T extends Goods>(search_arr: () => readonly string[]) {
  const goods_copy: T[] = []
  const goods_list = ref([]) as Ref<T[]>
  const show = (belongs: (goods: T) => unknown = () => true) =>
    void (goods_list.value = deepClone(goods_copy.filter(belongs)))

  return {
    goods_list,
    goods_copy,
    /** Takes in goods that were loaded, behind those that show. */
    add(goods: readonly T[]) {
      goods_copy.push(...goods)
      goods_list.value.push(...deepClone(goods))
    },
    hanleSearchChange(index: number | string) {
      const category = search_arr()[Number(index)]
      show(Number(index) === 0 ? undefined : goods => goods.goods_cate === category)
    },
    handleSearchInput(text: string) {
      if (!text) show()
    },
    handleSearch(text: string) {
      if (text) show(goods => goods.master_title?.includes(text) || goods.goods_title?.includes(text))
    },
  }
}
