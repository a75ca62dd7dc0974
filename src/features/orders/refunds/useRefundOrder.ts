/*
 * Lets an operator decide on one order or ride: refuse or grant its refund, cancel it, or settle a
 * ride by minutes. The page's address identifies the order, and `useDecidedOrder` supplies it
 * together with `decide`. The actions that send a request pass `decide` a condition built from
 * `decisionsOn`, the request itself and the texts to show. `typing` is shared state: `askAmount`
 * and `askMinutes` open a popup through it, and sending closes it.
 */
import { computed, ref, watch } from 'vue'
import { carOrderCancel, carOrderRefund, confirmCarOrder, orderRefund, refuseRefund } from '@/api/orders'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { knownPrice, price } from '@/shared/currency'
import { readOrder, type Order } from '@/shared/orders/readOrder'
import { useDecidedOrder } from '../useDecidedOrder'
import { decisionsOn, refundFault, refundOf, type Decision } from './refundRules'

export function useRefundOrder() {
  const query = usePageQuery()
  const orders_id = query.number('orders_id') ?? 0
  const type = query.number('type') ?? 0
  const orders_out = query.text('orders_out') ?? ''
  const isRide = type === machineFamilies.shareCarType

  const { order, status, read, busy, mayDecide, decide } = useDecidedOrder({
    load: () => readOrder(type, orders_id, orders_out),
    record: ['order', type, orders_id],
    may: 'refundControl',
  })
  // Builds a condition on an order passed in as `now`, not on the one on screen, so the same test
  // serves a newer reading in `decide` and in the watcher.
  const offers = (decision: Decision) => (now: Order) => decisionsOn(now).includes(decision)
  /** The open popup: for a refund's amount or a ride's minutes. */
  const typing = ref<'refundTyped' | 'settle'>()
  // Closes a popup whose order has changed underneath it: the decision is no longer offered, or
  // the state differs from the previous reading.
  watch(order, (now, before) => {
    if (now && typing.value && !(offers(typing.value)(now) && now.state === before?.state)) typing.value = undefined
  })
  const amount = ref('')
  // Undefined until the user types, so the popup follows the order's own minutes; an emptied field
  // is '' and stays empty.
  const minutes = ref<string>()
  /** The minutes in the popup, by default those of the order. */
  const minutesShown = computed({
    get: () => minutes.value ?? String(order.value?.ride?.use_time ?? ''),
    set: typed => (minutes.value = typed),
  })

  /** Refunds the requested amount that the user has seen, or the typed one. */
  function refund(decision: 'refund' | 'refundTyped', money: number, saving: Partial<Parameters<typeof decide>[1]>) {
    // With 'refund' the amount must still equal the requested one. If the user saw 6.50 and the
    // request now says 7.00, the condition fails.
    const asRequested = decision === 'refund'
    const { state } = order.value! // must stay the same: `offers` allows a typed refund even after a colleague's refusal
    return decide(now => offers(decision)(now) && now.state === state && (!asRequested || refundOf(now) === money), {
      send() {
        typing.value = undefined
        return isRide
          ? carOrderRefund({ orders_out, type: asRequested ? 1 : 2, refund_money: money })
          : orderRefund({ orders_id, type, orders_refund_money: money })
      },
      done: t('pages.refund.refundSuccessTip'),
      refused: t('pages.refund.refundFail'),
      ...(isRide && { backAfter: 0 }),
      ...saving,
    })
  }

  return {
    order,
    mayDecide,
    busy,
    scroll: computed(() => ({ status: status.value, onRefresh: () => void read(), onRetry: () => void read() })),
    typing,
    amount,
    minutes: minutesShown,
    refuse: () =>
      decide(offers('refuse'), {
        question: question('pages.message.refuse'),
        send: () => refuseRefund({ orders_id, type }),
        done: t('tips.operateSuccess'),
        refused: t('tips.operateError'),
      }),
    // The inner call reaches the function `refund` above, not this method, because a method of an
    // object literal adds no name to the scope.
    refund() {
      const money = refundOf(order.value!)
      return refund('refund', money, {
        checks: () => [money <= 0 && t('pages.refund.refundMoneyTip2')],
        // A request may exceed the payment: the rest or all of it may have been paid from the balance.
        question() {
          // If 5.00 was paid and 6.50 is requested, the question names both amounts. A payment of
          // 0 gets the ordinary question.
          const paid = Number(order.value!.paid)
          return paid && money > paid
            ? t('own.order.refundMore', [price(paid), price(money)])
            : question('pages.order.onClickRefund')
        },
      })
    },
    askAmount() {
      amount.value = ''
      typing.value = 'refundTyped'
    },
    refundTyped: () =>
      refund('refundTyped', Number(amount.value), {
        // Checks the typed text itself, since `Number('')` is 0 and would hide an empty field.
        checks() {
          const fault = refundFault(amount.value, order.value!.paid)
          return [fault && t(fault)]
        },
        question: () =>
          order.value!.state === 24
            ? t('own.order.refundAllowed', [knownPrice(refundOf(order.value!) || undefined)])
            : undefined,
      }),
    cancel: () =>
      decide(offers('cancel'), {
        question: { content: question('pages.order.cancelOrder'), cancelText: t('own.back') },
        danger: true,
        send: () => carOrderCancel({ type, orders_out }),
        done: t('pages.order.cancelOrderSuccess'),
        refused: t('pages.order.cancelOrderFail'),
        backAfter: 1500,
      }),
    askMinutes() {
      minutes.value = undefined
      typing.value = 'settle'
    },
    settle() {
      const time = Number(minutesShown.value)
      return decide(offers('settle'), {
        // '' and '2.5' fail the first check, '0' and '-3' the second. 'abc' becomes NaN, which
        // only the first one catches, as `NaN <= 0` is false.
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
