import { ref } from 'vue'
import { changeOfflineCard } from '@/api/members'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { readSale } from '@/shared/orders/readOrder'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import type { PickupCode } from './pickupCode'

/** One code with the order that it belongs to. */
export function usePickupCode() {
  const code = usePageQuery().json<PickupCode>('ordersMsg')
  const { value: order, read, scroll } = useRecord(() => readSale(Number(code?.ordersType), code?.ordersId ?? 0))
  if (code) void read()

  const showsQr = ref(false)
  const { save, maySave } = useSave({ may: 'cardCouponInvalid' })
  return {
    code,
    order,
    scroll,
    showsQr,
    saved: () => toast(t('own.qrCode.saved'), { icon: 'success', duration: 2000 }),
    maySave,
    makeVoid: () =>
      save({
        question: question('pages.market.stopUse'),
        danger: true,
        indicator: 'mask',
        send: () => changeOfflineCard({ id: code?.code }),
        done: t('pages.market.voidSuccess'),
        backAfter: 700,
      }),
  }
}
