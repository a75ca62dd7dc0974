import { computed, shallowRef } from 'vue'
import { getCollocation, type CollocationRecord } from '@/api/drinks'
import { getRecipeDetail } from '@/api/members'
import { orNone } from '@/api/operation'
import { imgUrl } from '@/deployment'
import { t } from '@/language'
import { salePrices } from '@/shared/lanes/laneTile'
import { useReading } from '@/shared/page/useReading'
import { useRecord } from '@/shared/page/useRecord'
import { toast, useLoading } from '@/ui/notice'
import {
  chosenDrink,
  drinkOrder,
  hasDrink,
  mostCups,
  stillMixed,
  sumOf,
  withoutDrink,
  type ChosenDrink,
  type CodeMachine,
} from './codeRules'
import type { CodeTile } from './codeTile'

const faceOf = ({ cate_title, cate_pic, coll_price, coll_discount_price, coll_member_price }: CollocationRecord) => ({
  title: cate_title,
  picture: cate_pic && imgUrl + cate_pic,
  figures: salePrices(coll_price ?? 0, coll_discount_price ?? 0, coll_member_price ?? 0),
})

export function useCodeDrinks(machine: CodeMachine) {
  const chosen = shallowRef<ChosenDrink[]>([])
  const { value, read, scroll } = useRecord(
    // State 0 may be a refusal, so the old drinks stay.
    () => orNone(getCollocation({ code: machine.code }), drinks.value),
    now => (chosen.value = stillMixed(now, chosen.value)),
  )
  const drinks = computed((): CollocationRecord[] => value.value ?? [])
  void read()

  const loading = useLoading()
  let wanted: CollocationRecord | undefined
  const options = useReading(() => getRecipeDetail({ cate_id: wanted!.cate_id }))
  /** Selects a drink once its options have loaded: the pick-up code contains them. */
  async function add(drink: CollocationRecord) {
    if (options.reading.value) return
    if (sumOf(chosen.value) >= mostCups)
      return toast(t('pages.market.maxSelectGoodsTip', { num: mostCups }), { duration: 2000 })
    wanted = drink
    const endLoading = loading(undefined, { mask: 'exceptBack' })
    const hasLoaded = await options.read()
    endLoading()
    if (options.failed.value) toast(t('tips.loadFail'), { duration: 2000 })
    if (!hasLoaded) return
    chosen.value = stillMixed(drinks.value, [...chosen.value, chosenDrink(drink, options.value.value!, machine)])
  }

  return {
    tiles: computed((): CodeTile[] =>
      drinks.value.map(drink => ({
        id: drink.cate_id,
        content: faceOf(drink),
        marked: hasDrink(chosen.value, drink),
        locked: false,
        toggle: () =>
          hasDrink(chosen.value, drink) ? void (chosen.value = withoutDrink(chosen.value, drink)) : void add(drink),
      })),
    ),
    scroll,
    chosen,
    order: () => drinkOrder(machine, chosen.value),
  }
}
