import { computed, ref } from 'vue'
import { carOrderCancel, carOrderRefund, confirmCarOrder, orderRefund, refuseRefund } from '@/api/orders'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { readOrder } from '@/shared/orders/readOrder'
import { useReading } from '@/shared/page/useReading'
import { useDecision } from '@/shared/page/useDecision'
import { ordersDecided } from '../decided'
import { refundFault, refundOf } from './refundRules'

/** An order whose money may go back. Nothing is decided on an order that was not read since the last decision. */
export function useRefundOrder() {
  const query = usePageQuery()
  const orders_id = query.number('orders_id') ?? 0
  const type = query.number('type') ?? 0
  const orders_out = query.text('orders_out') ?? ''
  const isRide = type === machineFamilies.shareCarType

  const { value: order, isRead, face, read } = useReading(() => readOrder(type, orders_id, orders_out))
  const { busy, maySave, decide } = useDecision({
    about: ['order', type, orders_id],
    may: 'refundControl',
    read,
    sent: ordersDecided,
  })
  /** What is being typed in: the money to give back, or the minutes of a ride. */
  const typing = ref<'amount' | 'minutes'>()
  const amount = ref('')
  const minutes = ref<string>()
  /** Minutes that nobody has typed are those of the order. */
  const minutesShown = computed({
    get: () => minutes.value ?? String(order.value?.ride?.use_time ?? ''),
    set: typed => (minutes.value = typed),
  })

  const refund = (money: number, isTyped: boolean, saving: Partial<Parameters<typeof decide>[0]>) =>
    decide({
      send() {
        typing.value = undefined
        return isRide
          ? carOrderRefund({ orders_out, type: isTyped ? 2 : 1, refund_money: money })
          : orderRefund({ orders_id, type, orders_refund_money: money })
      },
      done: t('pages.refund.refundSuccessTip'),
      refused: t('pages.refund.refundFail'),
      ...(isRide && { backAfter: 0 }),
      ...saving,
    })

  return {
    order,
    /** Nothing is decided on before the order was read, nor until it was read again after a decision. */
    mayDecide: computed(() => isRead.value && maySave.value),
    busy,
    scroll: computed(() => ({ face: face.value, onRefresh: () => void read(), onRetry: () => void read() })),
    typing,
    amount,
    minutes: minutesShown,
    refuse: () =>
      decide({
        question: question('pages.message.refuse'),
        send: () => refuseRefund({ orders_id, type }),
        done: t('tips.operateSuccess'),
        refused: t('tips.operateError'),
      }),
    refund() {
      const asked = refundOf(order.value!)
      return refund(asked, false, {
        checks: () => [asked <= 0 && t('pages.refund.refundMoneyTip2')],
        question: question('pages.order.onClickRefund'),
      })
    },
    refundTyped() {
      const fault = refundFault(amount.value, order.value!.paid)
      return refund(Number(amount.value), true, { checks: () => [fault && t(fault)] })
    },
    cancel: () =>
      decide({
        question: { content: question('pages.order.cancelOrder'), cancelText: t('own.back') },
        danger: true,
        send: () => carOrderCancel({ type, orders_out }),
        done: t('pages.order.cancelOrderSuccess'),
        refused: t('pages.order.cancelOrderFail'),
        backAfter: 1500,
      }),
    askMinutes() {
      minutes.value ||= undefined
      typing.value = 'minutes'
    },
    settle() {
      const time = Number(minutesShown.value)
      return decide({
        checks: () => [
          (!minutesShown.value || !Number.isInteger(time)) && t('pages.order.useTimeTip'),
          time <= 0 && t('own.ride.noMinutes'),
        ],
        send() {
          typing.value = undefined
          return confirmCarOrder({ type: Number(order.value!.ride?.order_pay_type) === 20 ? 1 : 2, orders_out, time })
        },
        done: t('pages.order.settlementSuccess'),
        backAfter: 2000,
      })
    },
  }
}
