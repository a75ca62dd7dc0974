import { computed } from 'vue'
import { getCandyCollocationDetail, updateCandyCollocation } from '@/api/drinks'
import { getCargoWayList } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { noGoods, sellAs } from '@/shared/drinks/goods'
import { pickGoods } from '@/shared/goods/pickGoods'
import { laneRights } from '@/shared/lanes/laneRights'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { readCandy, stepsOf, sugarLanes, sugarsFor, type Candy } from './cottonCandy'
import type { MixRequest } from './mixRequest'

/** A cotton candy: the goods that it is sold as, its shape, and the sugar of each step. */
export function useCottonCandy({ machineId, machineDev, colId }: MixRequest) {
  const form = useForm<Candy>({ goods: noGoods(), shape: 0, sugars: [] })
  const candy = form.values

  async function load() {
    const [lanes, stored] = await Promise.all([
      orNone(getCargoWayList({ machine_id: machineId, machine_dev: machineDev }), []),
      Number(colId) ? getCandyCollocationDetail({ id: colId }) : undefined,
    ])
    if (!lanes.ok) return lanes
    if (stored && !stored.ok) return stored
    return { ...lanes, value: { lanes: sugarLanes(lanes.value), stored: stored?.value } }
  }
  const { value, scroll, foot, faults, save } = useEditor({
    form,
    load,
    fill({ lanes, stored }) {
      const known = stored && readCandy(stored)
      return { ...known, sugars: known?.sugars.length ? known.sugars : sugarsFor(known?.shape ?? 0, [], lanes) }
    },
    renews: false,
    may: laneRights,
  })
  const lanes = computed(() => value.value?.lanes ?? [])

  async function changeGoods() {
    const chosen = await pickGoods()
    if (!chosen) return
    const goods = noGoods()
    sellAs(goods, chosen, { context: 'machine' })
    candy.goods = goods
  }
  function changeShape(shape: number) {
    candy.shape = shape
    candy.sugars = sugarsFor(shape, candy.sugars, lanes.value)
  }

  const missing = () => stepsOf(candy.shape).find((_, step) => !candy.sugars[step])
  const confirm = () =>
    save({
      checks: () => [
        !candy.goods.picture && { text: t('pages.goods.goodsTip'), at: 'goods' },
        missing() && t('own.select', [t(missing()!)]),
      ],
      indicator: 'mask',
      send: () =>
        updateCandyCollocation({
          id: colId,
          machine_id: machineId,
          collocation_set: candy.shape < 0 ? value.value!.stored!.coll_set : candy.shape + 1,
          out: candy.sugars.join(),
          master_id: candy.goods.id,
        }),
      makes: !Number(colId),
      done: t('tips.operateSuccess'),
      backAfter: 1500,
    })

  return { candy, lanes, changeGoods, changeShape, scroll, foot, faults, confirm }
}
