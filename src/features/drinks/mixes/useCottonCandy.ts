import { computed } from 'vue'
import { getCandyCollocationDetail, updateCandyCollocation } from '@/api/drinks'
import { getCargoWayList } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { noGoods, sellAs } from '@/shared/drinks/goods'
import { pickGoods } from '@/shared/goods/pickGoods'
import { laneRights } from '@/shared/lanes/laneRights'
import { useEditor } from '@/shared/page/useEditor'
import { byKind, byPlace, inParts } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { readCandy, stepsOf, sugarLanes, sugarsFor, type Candy } from './cottonCandy'
import type { MixRequest } from './mixRequest'

type Look = Pick<Candy, 'shape' | 'sugars'>

export function useCottonCandy({ machineId, machineDev, colId }: MixRequest) {
  const form = useForm<{ goods: Candy['goods']; look: Look }>(
    { goods: noGoods(), look: { shape: 0, sugars: [] } },
    { look: byKind(({ shape }) => shape, inParts<Look>({ sugars: byPlace() })) },
  )
  const candy = form.values

  async function load() {
    const [lanes, stored] = await Promise.all([
      orNone(getCargoWayList({ machine_id: machineId, machine_dev: machineDev }), [], candy.look.sugars.some(Boolean)),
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
      const { goods, shape, sugars }: Partial<Candy> = stored ? readCandy(stored) : {}
      const look = { shape: shape ?? 0, sugars: sugars?.length ? sugars : sugarsFor(shape ?? 0, [], lanes) }
      return { ...(goods && { goods }), look }
    },
    called: () => candy.goods.title,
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
    candy.look = { shape, sugars: sugarsFor(shape, candy.look.sugars, lanes.value) }
  }

  const missing = () => stepsOf(candy.look.shape).find((_, step) => !candy.look.sugars[step])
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
          collocation_set: candy.look.shape < 0 ? value.value!.stored!.coll_set : candy.look.shape + 1,
          out: candy.look.sugars.join(),
          master_id: candy.goods.id,
        }),
      creates: !Number(colId),
      done: t('tips.operateSuccess'),
      backAfter: 1500,
    })

  return { candy, lanes, changeGoods, changeShape, scroll, foot, faults, confirm }
}
