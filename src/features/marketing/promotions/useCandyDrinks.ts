import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { getCandyCollocation, type CandyRecord } from '@/api/drinks'
import type { SoldGoods } from '@/api/goods'
import { continued, endable } from '@/api/request'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { isMainAccount } from '@/session/permission'
import type { Machine } from '@/shared/machines/machineOwners'
import { operatorMachines } from '@/shared/machines/machineSource'
import { useUpToDate } from '@/shared/page/useUpToDate'
import type { Face } from '@/ui/face'
import { ranges, type Targets } from '../ranges'

/** What can be on offer: a goods, or the drink of one machine. */
export interface Offered extends SoldGoods {
  /** The name of the machine that alone makes it. */
  madeBy?: string
}

/** So many machines are asked for their drinks at once. */
const atOnce = 4

const offered = ({ machine_title }: Machine, drink: CandyRecord): Offered => ({
  goods_id: drink.id,
  master_id: drink.id,
  goods_title: drink.coll_title,
  goods_cover: drink.coll_pic,
  goods_cate: 0,
  goods_cost_price: drink.money,
  goods_price: drink.money,
  goods_promotion_price: drink.promotion_money,
  goods_member_price: drink.member_money,
  madeBy: machine_title,
})

/**
 * What the cotton-candy machines of a promotion make, which no list of goods holds: each machine is asked, a few at a time, and
 * `drinks` grows meanwhile.
 */
export function useCandyDrinks({ range, ids }: Targets) {
  const drinks = shallowRef<readonly Offered[]>([])
  /** Missing until the machines were read. */
  let unasked: readonly Machine[] | undefined
  /** All that is made there is known, as far as the machines that did answer go. */
  let isSure = true

  async function findMachines(byItself: boolean): Promise<void> {
    const source = operatorMachines()
    const outcome = await source.refresh(byItself)
    if (outcome === 'failed') return
    const wanted = new Set(ids.map(String))
    const seen = source.machines.value.filter(({ machine_id }) => wanted.has(String(machine_id)))
    unasked = seen.filter(({ machine_has_type }) => sameId(machine_has_type, machineFamilies.cottonCandyType))
    // A staff account may see only some of the operator's machines; for the main account, what it can't see is gone.
    isSure = outcome === 'read' && (isMainAccount() || seen.length === wanted.size)
  }

  const face = ref<Face>('reading')
  async function askMachines(byItself: boolean): Promise<void> {
    const ask = continued()
    if (!unasked) await findMachines(byItself)
    const silent: Machine[] = []
    for (let at = 0; unasked && at < unasked.length; at += atOnce) {
      const few = unasked.slice(at, at + atOnce)
      const answers = await Promise.all(
        few.map(({ machine_id }) => ask(() => getCandyCollocation({ machine_id, coll_cate_id: '' }))),
      )
      const found = answers.flatMap((answer, n) => (answer.ok ? answer.value.map(one => offered(few[n]!, one)) : []))
      if (found.length) drinks.value = [...drinks.value, ...found]
      silent.push(...few.filter((_, n) => answers[n]!.lost))
      isSure &&= answers.every(answer => answer.ok || answer.lost) // "nothing there" may also be a refusal
    }
    unasked &&= silent
    face.value = unasked?.length === 0 ? 'ready' : 'failed'
  }

  let asked = { answer: Promise.resolve(), end: () => {} }
  const upToDate = useUpToDate(read)
  let isAsking = false
  function read(byItself = false) {
    if (isAsking) return
    isAsking = true
    if (!byItself) face.value = 'reading'
    asked = endable(() => askMachines(byItself))
    void asked.answer.then(() => {
      isAsking = false
      upToDate.end({ ok: face.value === 'ready', lost: 'failed' }, false)
    })
  }
  if (range === ranges.communities) {
    isSure = false // nobody tells which machines are theirs
    face.value = 'ready'
  } else read()
  onBeforeUnmount(() => asked.end())

  return {
    drinks,
    face,
    /** Asks those that did not answer once more. */
    retry: read,
    /** Resolves when the last machine has answered, or has failed to. */
    settled: () => asked.answer,
    /** Whether nothing can be missing among the drinks. */
    isWhole: () => face.value === 'ready' && isSure,
  }
}
