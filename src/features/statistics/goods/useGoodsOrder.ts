import { computed, ref, watch, type Ref } from 'vue'
import type { GoodsSales } from '@/api/statistics'
import type { Face } from '@/ui/face'

const columns = ['pay_goods_number', 'pay_money', 'profit'] as const

interface Loaded {
  rows: Ref<readonly GoodsSales[]>
  finished: Ref<boolean>
  scroll: Ref<{ face: Face; stopped: boolean; onMore: () => void }>
}

/**
 * Puts goods in the order of the column that the user chose. The server knows no order, so all of them are read first: until
 * then nobody can say which are on top.
 */
export function useGoodsOrder({ rows, finished, scroll }: Loaded) {
  const order = ref<{ by: (typeof columns)[number]; ascending: boolean }>()
  watch([order, rows], () => {
    if (order.value) scroll.value.onMore()
  })

  const sorted = computed(() => {
    if (!order.value) return rows.value
    const { by, ascending } = order.value
    return [...rows.value].sort((one, other) => (Number(one[by]) - Number(other[by])) * (ascending ? 1 : -1))
  })
  const face = computed((): Face => {
    const { face, stopped } = scroll.value
    return face === 'ready' && order.value && !finished.value && !stopped ? 'reading' : face
  })
  const sort = (column: number, ascending: boolean) => void (order.value = { by: columns[column]!, ascending })
  return { sorted, face, sort }
}
