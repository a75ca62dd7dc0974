import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { getCandyCollocation, type CandyRecord } from '@/api/drinks'
import type { SoldGoods } from '@/api/goods'
import { continued, endable } from '@/api/request'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { isMainAccount } from '@/session/permission'
import type { Machine } from '@/shared/machines/machineLookups'
import { operatorMachines } from '@/shared/machines/machineSource'
import { useUpToDate } from '@/shared/page/useUpToDate'
import type { Face } from '@/ui/face'
import { ranges, type Targets } from '../ranges'

/** A goods, or the drink of one machine. */
export interface Offered extends SoldGoods {
  /** The name of the drink's machine. */
  madeBy?: string
}

/** How many machines are asked in parallel. */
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

/** The drinks of a promotion's cotton-candy machines, which no list of goods contains. Asks each machine, while `drinks` grows. */
export function useCandyDrinks({ range, ids }: Targets) {
  const drinks = shallowRef<readonly Offered[]>([])
  /** The machines that haven't replied. Undefined until the operator's machines have loaded. */
  let unasked: readonly Machine[] | undefined
  /** All of the promotion's machines are known, and none has refused. */
  let isSure = true

  async function findMachines(byItself: boolean): Promise<void> {
    const source = operatorMachines()
    const outcome = await source.refresh(byItself)
    if (outcome === 'failed') return
    const wanted = new Set(ids.map(String))
    const seen = source.machines.value.filter(({ machine_id }) => wanted.has(String(machine_id)))
    unasked = seen.filter(({ machine_has_type }) => sameId(machine_has_type, machineFamilies.cottonCandyType))
    // A clerk may see only some of the operator's machines. Those that the main account can't see no longer exist.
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
      isSure &&= answers.every(answer => answer.ok || answer.lost) // state 0 may be a refusal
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
    isSure = false // it is unknown which machines the communities have
    face.value = 'ready'
  } else read()
  onBeforeUnmount(() => asked.end())

  return {
    drinks,
    face,
    /** Asks the machines again that haven't replied. */
    retry: read,
    /** Resolves when the last machine has replied or failed. */
    settled: () => asked.answer,
    /** Whether no drink can be missing. */
    isWhole: () => face.value === 'ready' && isSure,
  }
}
