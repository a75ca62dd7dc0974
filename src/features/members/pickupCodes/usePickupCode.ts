import { ref, shallowRef } from 'vue'
import { changeOfflineCard, offlineCardOrders } from '@/api/members'
import { mapped, orNone, type Answer } from '@/api/operation'
import { inSameGroup } from '@/api/request'
import { question, t } from '@/language'
import { usePicking, usePageQuery } from '@/navigation/pageStack'
import { readSale } from '@/shared/orders/readOrder'
import { readAll } from '@/shared/page/readAll'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { pickupCode, type PickupCode } from './pickupCode'

const pageSize = 10
/**
 * Reloads a code. The server can't return a single one, so the lists of all four states load in parallel, page by page, until one
 * contains it.
 */
async function reloadCode({ id, machineCode }: PickupCode): Promise<Answer<PickupCode>> {
  const isIt = (row: { self_id: unknown }) => row.self_id === id
  const states = new Set([0, 1, 2, 3])
  async function read(state: number, page: number) {
    const answer = await orNone(offlineCardOrders({ state, page, keywords: machineCode }), { rows: [], count: 0 })
    if (answer.ok && answer.value.rows.length < pageSize) states.delete(state)
    return mapped(answer, ({ rows }) => rows)
  }
  const answer = await readAll({
    async load(page) {
      const lists = await Promise.all([...states].map(state => read(state, page)))
      const rows = lists.flatMap(list => (list.ok ? list.value : []))
      return lists.find(({ ok }) => !ok) ?? { ok: true, msg: '', body: undefined, value: rows }
    },
    endsOn: 'empty',
    idOf: row => row.self_id,
    until: isIt,
  })
  if (!answer.ok) return answer
  const row = answer.value.find(isIt)
  return row ? { ...answer, value: pickupCode(row) } : { ok: false, msg: '', body: undefined, isGone: true }
}

export function usePickupCode() {
  const query = usePageQuery()
  const orders_id = query.number('orders_id')
  /** Not in the address, since anybody with the code gets the goods. After the browser reloads the app, only the order shows. */
  const code = shallowRef(usePicking<PickupCode, never>().given)
  /** The list has just loaded the code, so at first only its order loads. */
  let isFresh = true
  const {
    value: order,
    read,
    scroll,
  } = useRecord(async () => {
    const ask = inSameGroup()
    const known = isFresh ? undefined : code.value
    isFresh = false
    const now = known && Number(known.state) === 0 ? await reloadCode(known) : undefined
    if (now?.ok || now?.isGone) code.value = now.ok ? now.value : undefined
    if (now && !now.ok) return now
    return ask(() => readSale(query.number('type') ?? 0, orders_id ?? 0))
  })
  if (orders_id) void read()

  const showsQr = ref(false)
  const { save, maySave } = useSave({ called: () => code.value?.code, may: 'cardCouponInvalid', changed: read })
  return {
    orders_id,
    code,
    order,
    scroll,
    showsQr,
    saved: () => toast(t('own.qrCode.saved'), { icon: 'success', duration: 2000 }),
    maySave,
    makeVoid: () =>
      save({
        question: { content: question('pages.market.stopUse'), cancelText: t('own.back') },
        danger: true,
        indicator: 'mask',
        moves: true,
        send: () => changeOfflineCard({ id: code.value?.code }),
        done: t('pages.market.voidSuccess'),
        backAfter: 700,
      }),
  }
}
