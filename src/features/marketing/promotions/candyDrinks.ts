import { computed, shallowReactive } from 'vue'
import { getCandyCollocation, type CandyRecord } from '@/api/drinks'
import type { SoldGoods } from '@/api/goods'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { inSameGroup } from '@/api/request'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { isOwner } from '@/session/permission'
import type { Machine } from '@/shared/machines/machineLookups'
import { operatorMachines } from '@/shared/machines/machineSource'
import { atOnce } from '@/shared/page/readAll'
import { ranges, type Targets } from '../ranges'

/** Goods, or a cotton candy that one machine makes. */
export interface Offered extends SoldGoods {
  /** The name of the machine that makes this cotton candy. */
  madeBy?: string
}
/** The id by which a promotion names its goods. */
export const idOf = ({ goods_id, goods_master_id }: Offered): Id => goods_id || goods_master_id || 0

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

/** The cotton candies of a promotion's machines, which no list of goods contains. */
export function candyDrinks({ range, ids }: Targets) {
  /** The machines that make cotton candy. Undefined until the operator's machines have loaded. */
  let makers: readonly Machine[] | undefined = range === ranges.machines ? undefined : []
  /** Whether `makers` is certainly complete, and the server hasn't refused any of their drinks. Those of communities are unknown. */
  let isSure = range === ranges.machines
  const loaded = shallowReactive(new Map<Machine, readonly Offered[]>())
  const hasAll = () => Boolean(makers?.every(maker => loaded.has(maker)))

  async function findMakers(inBackground: boolean): Promise<void> {
    const source = operatorMachines()
    const outcome = await source.refresh(inBackground)
    if (outcome === 'failed') return
    const wanted = new Set(ids.map(String))
    const visible = source.machines.value.filter(({ machine_id }) => wanted.has(String(machine_id)))
    makers = visible.filter(({ machine_has_type }) => sameId(machine_has_type, machineFamilies.cottonCandyType))
    // The owner sees all machines that exist. Other accounts may lack access to some.
    isSure = outcome === 'read' && (isOwner() || visible.length === wanted.size)
  }

  return {
    drinks: computed(() => [...loaded.values()].flat()),
    /** Loads the drinks that haven't loaded, with one request per machine. */
    async load(inBackground: boolean): Promise<Answer<unknown>> {
      const ask = inSameGroup()
      if (!makers) await findMakers(inBackground)
      const missing = (makers ?? []).filter(maker => !loaded.has(maker))
      while (missing.length) {
        const few = missing.splice(0, atOnce)
        const answers = await Promise.all(
          few.map(({ machine_id }) => ask(() => getCandyCollocation({ machine_id, coll_cate_id: '' }))),
        )
        for (const [n, maker] of few.entries()) {
          const answer = answers[n]!
          if (answer.lost) continue
          isSure &&= answer.ok // state 0 may be a refusal
          loaded.set(maker, answer.ok ? answer.value.map(drink => offered(maker, drink)) : [])
        }
      }
      const answer = { msg: '', body: undefined }
      return hasAll() ? { ...answer, ok: true, value: undefined } : { ...answer, ok: false, lost: 'failed' }
    },
    /** Whether `drinks` is certainly complete. */
    isWhole: () => isSure && hasAll(),
  }
}
