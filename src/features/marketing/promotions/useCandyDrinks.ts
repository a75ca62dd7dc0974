import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { getCandyCollocation, type CandyRecord } from '@/api/drinks'
import type { SoldGoods } from '@/api/goods'
import { inSameGroup, abortable } from '@/api/request'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { isMainAccount } from '@/session/permission'
import type { Machine } from '@/shared/machines/machineLookups'
import { operatorMachines } from '@/shared/machines/machineSource'
import { useUpToDate } from '@/shared/page/useUpToDate'
import type { LoadState } from '@/ui/loadState'
import { ranges, type Targets } from '../ranges'

/** Goods, or a cotton candy that one machine makes. */
export interface Offered extends SoldGoods {
  /** The name of the machine that makes this cotton candy. */
  madeBy?: string
}

/** For how many machines the cotton candies load in parallel. */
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

/** Loads the cotton candies (`drinks`) of a promotion's machines, with one request per machine: no list of goods contains them. */
export function useCandyDrinks({ range, ids }: Targets) {
  const drinks = shallowRef<readonly Offered[]>([])
  /** The machines whose drinks haven't loaded. Undefined until the operator's machines have loaded. */
  let pending: readonly Machine[] | undefined
  /** Whether all of the promotion's machines are known, and the server hasn't refused any of their drinks. */
  let isSure = true

  async function findMachines(inBackground: boolean): Promise<void> {
    const source = operatorMachines()
    const outcome = await source.refresh(inBackground)
    if (outcome === 'failed') return
    const wanted = new Set(ids.map(String))
    const visible = source.machines.value.filter(({ machine_id }) => wanted.has(String(machine_id)))
    pending = visible.filter(({ machine_has_type }) => sameId(machine_has_type, machineFamilies.cottonCandyType))
    // The main account sees all machines that exist. Other accounts may lack access to some.
    isSure = outcome === 'read' && (isMainAccount() || visible.length === wanted.size)
  }

  const status = ref<LoadState>('loading')
  async function loadDrinks(inBackground: boolean): Promise<void> {
    const ask = inSameGroup()
    if (!pending) await findMachines(inBackground)
    const unanswered: Machine[] = []
    for (let at = 0; pending && at < pending.length; at += atOnce) {
      const few = pending.slice(at, at + atOnce)
      const answers = await Promise.all(
        few.map(({ machine_id }) => ask(() => getCandyCollocation({ machine_id, coll_cate_id: '' }))),
      )
      const found = answers.flatMap((answer, n) => (answer.ok ? answer.value.map(one => offered(few[n]!, one)) : []))
      if (found.length) drinks.value = [...drinks.value, ...found]
      unanswered.push(...few.filter((_, n) => answers[n]!.lost))
      isSure &&= answers.every(answer => answer.ok || answer.lost) // state 0 may be a refusal
    }
    pending &&= unanswered
    status.value = pending?.length === 0 ? 'ready' : 'failed'
  }

  let asked = { answer: Promise.resolve(), end: () => {} }
  const upToDate = useUpToDate(read)
  let isAsking = false
  function read(inBackground = false) {
    if (isAsking) return
    isAsking = true
    if (!inBackground) status.value = 'loading'
    asked = abortable(() => loadDrinks(inBackground))
    void asked.answer.then(() => {
      isAsking = false
      upToDate.end({ ok: status.value === 'ready', lost: 'failed' }, false)
    })
  }
  if (range === ranges.communities) {
    isSure = false // it is unknown which machines the communities have
    status.value = 'ready'
  } else read()
  onBeforeUnmount(() => asked.end())

  return {
    drinks,
    status,
    /** Loads the drinks that failed to load. */
    retry: read,
    /** Resolves when the drinks have loaded or failed. */
    settled: () => asked.answer,
    /** Whether `drinks` is certainly complete. */
    isWhole: () => status.value === 'ready' && isSure,
  }
}
