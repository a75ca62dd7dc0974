import { ref, shallowRef } from 'vue'
import { changeOfflineCard, offlineCardOrders } from '@/api/members'
import { mapped, type Answer } from '@/api/operation'
import { continued } from '@/api/request'
import { question, t } from '@/language'
import { useAsker, usePageQuery } from '@/navigation/pageStack'
import { readSale } from '@/shared/orders/readOrder'
import { readAll } from '@/shared/page/readAll'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { pickupCode, type PickupCode } from './pickupCode'

/** A code that could be used, as it is by now: the server lists codes by their state alone. */
async function codeNow({ id, machineCode }: PickupCode): Promise<Answer<PickupCode>> {
  const ask = continued()
  const isIt = (row: { self_id: unknown }) => row.self_id === id
  const listed = (state: number) =>
    readAll({
      load: async page => mapped(await offlineCardOrders({ state, page, keywords: machineCode }), ({ rows }) => rows),
      endsOn: 10,
      idOf: row => row.self_id,
      until: isIt,
    })
  for (const state of [0, 3, 1, 2]) {
    const answer = await ask(() => listed(state))
    if (!answer.ok) return answer
    const row = answer.value.find(isIt)
    if (row) return { ...answer, value: pickupCode(row) }
  }
  return { ok: false, msg: '', body: undefined, isGone: true }
}

/** One code with the order that it belongs to. */
export function usePickupCode() {
  const query = usePageQuery()
  const orders_id = query.number('orders_id')
  /** Whoever has it gets the goods, so it stands in no address: a page that was reloaded shows its order alone. */
  const code = shallowRef(useAsker<PickupCode, never>().given)
  /** The code comes from a list that was read just now; later on it is read with its order. */
  let isFresh = true
  const {
    value: order,
    read,
    scroll,
  } = useRecord(async () => {
    const ask = continued()
    const known = isFresh ? undefined : code.value
    isFresh = false
    const now = known && Number(known.state) === 0 ? await codeNow(known) : undefined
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
