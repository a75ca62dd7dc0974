import { computed, ref } from 'vue'
import { getValidMachine, payServiceRenewal, type ServicedMachine } from '@/api/account'
import { mapped, orNone, whyLost } from '@/api/operation'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { useDecision } from '@/shared/page/useDecision'
import { useMarks } from '@/shared/page/useMarks'
import { useReading } from '@/shared/page/useReading'
import { useRefresh } from '@/shared/page/useRefresh'
import { ask } from '@/ui/overlay/dialog'
import { amountsOf, byEnd, plansOf } from './plans'

/** Seconds for which a payment's outcome shows. */
const outcomeSeconds = 3

export function useRenewal() {
  /** After a payment, the machines' dates are outdated. If the reload fails, the machines are hidden. */
  let isOutdated = false
  const reading = useReading(
    async () =>
      mapped(await orNone(getValidMachine(), {}, machines.value.length > 0), ({ machine = [], service = [] }) => ({
        machines: byEnd(machine),
        plans: plansOf(service),
      })),
    { keeps: true, again: () => read() },
  )
  async function read() {
    if (isOutdated) reading.isRead.value = false
    if (await reading.read()) isOutdated = false
  }
  const { refresh, onRefresh } = useRefresh(read, () => reading.failed.value && reading.isRead.value)

  const machines = computed((): ServicedMachine[] => reading.value.value?.machines ?? [])
  const marks = useMarks<ServicedMachine>(machine => machine.machine_id, { among: () => machines.value })

  const plans = computed(() => reading.value.value?.plans ?? [])
  const chosen = ref<Id>()
  const row = computed({
    get: () =>
      Math.max(
        0,
        plans.value.findIndex(({ id }) => id === chosen.value),
      ),
    set: row => (chosen.value = plans.value[row]?.id),
  })
  const plan = computed(() => plans.value[row.value])
  const amounts = computed(() => plan.value && amountsOf(plan.value, marks.count.value))

  const isOnTop = useOnTop()
  const { decide, busy, maySave } = useDecision({ read, may: 'serviceRenewal' })

  async function pay() {
    const { id, rate, year } = plan.value!
    const { money, pay_money, discount } = amounts.value!
    const order = {
      id,
      uid: agent.agent_info.agent_id,
      openid: agent.agent_info.sessionId?.openid ?? '',
      money,
      pay_money,
      discount,
      rate,
      year,
      machine_id: machines.value
        .filter(marks.has)
        .map(({ machine_id }) => machine_id)
        .join(),
    }
    let outcome: 'paid' | 'cancelled' | 'unknown' | undefined
    await decide({
      checks: () => [
        !marks.count.value && t('pages.machine.selectMachineTip'),
        !phone.pay && t('pages.personal.renewTip'),
      ],
      indicator: { says: t('pages.order.processingPayment') },
      async send() {
        const answer = await payServiceRenewal({ json: JSON.stringify(order) })
        if (answer.ok)
          // Asks for the payment only if the user is still on the page.
          outcome = isOnTop() ? await phone.pay!(answer.value).catch(() => 'unknown' as const) : 'cancelled'
        if (outcome) {
          isOutdated = true
          marks.clear()
          chosen.value = undefined
        }
        return mapped(answer, () => undefined)
      },
      refused: msg => ({ dialog: msg || t('tips.operateError') }),
      // Without a reply, nothing was paid: the user reads only why the reply was lost.
      unknown: whyLost,
      moves: false,
      // The server learns of a payment with a delay, so the machines reload only when the message closes.
      async tell() {
        const title = t('menu.serviceRenewal')
        if (outcome === 'unknown')
          await ask({ title, content: t('own.renewal.unknown'), showCancel: false }, { stays: true })
        else if (outcome) {
          const content = t(outcome === 'paid' ? 'pages.personal.paySuccess' : 'pages.personal.payFailTip')
          await ask({ title, content, showCancel: false, seconds: outcomeSeconds }, { stays: true })
        }
      },
    })
  }

  return {
    machines,
    marks,
    plans,
    row,
    plan,
    amounts,
    scroll: computed(() => ({
      status: reading.status.value,
      refresh: refresh.value,
      onRefresh,
      onRetry: () => void read(),
    })),
    busy,
    maySave,
    pay,
  }
}
