import { ref } from 'vue'
import { changeOfflineCard } from '@/api/members'
import { question, t } from '@/language'
import { useAsker, usePageQuery } from '@/navigation/pageStack'
import { readSale } from '@/shared/orders/readOrder'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import type { PickupCode } from './pickupCode'

/** One code with the order that it belongs to. */
export function usePickupCode() {
  const query = usePageQuery()
  const orders_id = query.number('orders_id')
  /** Whoever has it gets the goods, so it stands in no address: a page that was reloaded shows its order alone. */
  const { given: code } = useAsker<PickupCode, never>()
  const { value: order, read, scroll } = useRecord(() => readSale(query.number('type') ?? 0, orders_id ?? 0))
  if (orders_id) void read()

  const showsQr = ref(false)
  const { save, maySave } = useSave({ may: 'cardCouponInvalid' })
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
        send: () => changeOfflineCard({ id: code?.code }),
        done: t('pages.market.voidSuccess'),
        backAfter: 700,
      }),
  }
}
