import { computed, ref, shallowRef, watch } from 'vue'
import { collocationSort, delCollocate, getCollocation, type CollocationRecord } from '@/api/drinks'
import type { Id } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { drinkStates, useDrinkActions } from '@/shared/drinks/useDrinkActions'
import { laneRights } from '@/shared/lanes/laneRights'
import type { QueriedMachine } from '@/shared/machines/machineQuery'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'
import { inOrder, withMove } from './drinkOrder'

/** How many drinks show at first, and how many are added when the user reaches the end. */
const step = 15

export function useMachineDrinks(machine: QueriedMachine) {
  const { machine_code, machine_type } = machine
  const editor =
    machine_type === machineFamilies.milkTeaType
      ? 'managementItem_5/channelDetail/mikeTeaDetail'
      : 'managementItem_5/channelDetail/coffeeDetail'

  const list = useWholeList<CollocationRecord>({ load: () => getCollocation({ code: machine_code }) })
  const count = ref(step)
  /** The ids of the drinks in the user's order. Empty unless he sorts. */
  const order = shallowRef<readonly Id[]>([])
  const drinks = computed(() => inOrder(list.rows.value, order.value, count.value))
  const scroll = computed(() => ({
    ...list.scroll.value,
    finished: count.value >= list.rows.value.length,
    onMore: () => void (count.value += step),
    onRefresh() {
      count.value = step
      list.scroll.value.onRefresh()
    },
  }))

  const marks = useMarks<CollocationRecord>(drink => drink.cate_id)
  const { batch, toggleBatch } = useBatch(marks)
  const { batch: sorting, toggleBatch: toggleSorting } = useBatch(
    {
      clear() {
        order.value = []
        isOrderSent = false
      },
    },
    'own.move.begin',
  )
  /** The new order was sent, so sorting ends once the list has reloaded. */
  let isOrderSent = false
  watch(list.all, () => isOrderSent && toggleSorting(false))

  const edit = (drink?: CollocationRecord) => nav.open(editor, { ...machine, collocate_id: drink?.cate_id })
  const { sheet, open, change, maySave } = useDrinkActions<CollocationRecord>({
    idOf: drink => drink.cate_id,
    titleOf: drink => drink.cate_title,
    isEnabled: drink => Number(drink.coll_state) !== 0,
    edit,
    deleteQuestion: () => question('common.delete'),
    send: (collocation_id, state) => delCollocate({ collocation_id, state }),
    changed(changed, state) {
      if (state !== undefined) marks.toggleAll(changed, false)
      void list.reload()
    },
    may: laneRights,
  })
  /** The selected drinks, even those that don't show yet. */
  const marked = computed(() => list.rows.value.filter(marks.has))
  const changeMarked = (state: 'enabled' | 'disabled') => change(marked.value, drinkStates[state])

  const { save } = useSave({ may: laneRights })
  async function saveOrder() {
    const all = inOrder(list.rows.value, order.value, Infinity) // also those that don't show yet
    const places = all.map(({ cate_id }, place) => ({ collocation_id: cate_id, sort: place + 1 }))
    const { done, unknown } = await save({
      indicator: 'mask',
      send: () => collocationSort({ json: JSON.stringify(places) }),
      done: t('tips.operateSuccess'),
    })
    if (!done && !unknown) return // keeps a refused order for another attempt
    isOrderSent = true
    count.value = step
    await list.reload()
  }

  return {
    drinks,
    scroll,
    reload: list.reload,
    marks,
    marked,
    isAllMarked: computed(() => marks.hasAll(list.rows.value)),
    markAll: (all: boolean) => marks.toggleAll(list.rows.value, all),
    batch,
    toggleBatch,
    changeMarked,
    maySave,
    sheet,
    add: () => edit(),
    touch: (drink: CollocationRecord) => (batch.value ? marks.toggle(drink) : open(drink)),
    sorting,
    toggleSorting,
    saveOrder,
    move(from: number, to: number) {
      isOrderSent = false
      order.value = withMove(
        drinks.value.map(drink => drink.cate_id),
        from,
        to,
      )
    },
  }
}
export type MachineDrinks = ReturnType<typeof useMachineDrinks>
