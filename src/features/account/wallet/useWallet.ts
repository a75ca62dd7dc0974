import { computed, reactive } from 'vue'
import { getData, getDataTw, openAppPay, type MerchantRecord } from '@/api/account'
import { checkAgentData } from '@/api/merchant'
import { mapped, orNone, type Answer } from '@/api/operation'
import type { Amount } from '@/api/records'
import { dayOf } from '@/domain/dates'
import { minus } from '@/domain/money'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { isOperator } from '@/session/permission'
import { onNewDay } from '@/shared/page/onNewDay'
import { useFigures } from '@/shared/page/useFigures'
import { useRefresh } from '@/shared/page/useRefresh'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { isAggregated } from '../walletEntry'

interface Figures {
  /** The payment region, or "juhe" for the payment aggregator. */
  kind: string
  /** `money` and `merchant` are missing if the server refuses them. */
  money?: Amount | undefined
  merchant?: Partial<MerchantRecord>
}
interface Wallet extends Figures {
  /** The operator uses the second payment provider. The page then shows no revenue. */
  isSecond: boolean
}

/** Payment methods that the operator can switch on, by their server names. */
export const paymentMethods = [{ id: 'PUBLIC', title: 'pages.personal.wechatScanQrcodePayment' }] as const

const ofRegion = async (kind: string, date: string): Promise<Answer<Figures>> =>
  mapped(await getDataTw({ date }), ({ money }) => ({
    kind,
    ...(money && { money: minus(money.money, money.refund_money) }),
  }))
const ofMerchant = async (kind: string): Promise<Answer<Figures>> =>
  mapped(await getData.merchant(), ({ merchant, blance }) => ({
    kind: Number(merchant.agent_adapay_status) === 1 ? 'juhe' : kind,
    merchant,
    money: blance,
  }))

/** Fails after 3 s. The second provider often doesn't reply while it is down. */
const failAfterTimeout = () =>
  new Promise<Answer<never>>(resolve =>
    setTimeout(resolve, 3000, { ok: false, lost: 'failed', msg: '', body: undefined } satisfies Answer<never>),
  )

/** An operator's wallet. Its provider and its figures decide which parts the page shows, so both must load first. */
export function useWallet() {
  const asked = usePageQuery().text('pay_type') || 'cn'

  async function load(date: string): Promise<Answer<Wallet>> {
    const second = checkAgentData()
    const reply = asked === 'tw' ? ofRegion(asked, date) : ofMerchant(asked)
    // The server refuses figures to an operator without a merchant record. Once some have loaded, a refusal is a failure.
    const { merchant, money } = wallet.value ?? {}
    const hasFigures = isRead.value && (merchant ?? money) !== undefined
    const figures = await orNone(reply, { kind: asked }, hasFigures)
    // An operator who uses the payment aggregator gets his wallet even while the second provider is down.
    const aggregated = figures.ok ? Number(figures.value.merchant?.agent_adapay_status) : 0
    const usesAggregator = isAggregated({ aggregated, payType: asked })
    const provider = await (usesAggregator ? Promise.race([second, failAfterTimeout()]) : second)
    if (!provider.ok && provider.msg) toast(provider.msg)
    if (!provider.ok && !usesAggregator) return provider
    return mapped(figures, found => ({
      ...found,
      isSecond: provider.ok ? provider.value.agent_is_new === 1 : Boolean(wallet.value?.isSecond),
    }))
  }
  const {
    value: wallet,
    isRead,
    status,
    read,
  } = useFigures({
    ask: () => dayOf(),
    // Treats a refusal like a lost reply, so that loaded figures stay.
    async load(date) {
      const answer = await load(date)
      return answer.ok ? answer : { ...answer, lost: answer.lost ?? 'failed' }
    },
  })
  onPageShow(() => void read())
  onNewDay(() => void read())

  /** The payment methods that the user has switched on. The server may report them a little later. */
  const opened = reactive(new Set<string>())
  /** Whether each of `paymentMethods` is on; undefined if unknown. */
  const openProducts = computed(() => {
    const { kind, merchant } = wallet.value!
    const known = merchant && String(merchant.open_app ?? '').split(',')
    return paymentMethods.map(({ id }) => kind === 'juhe' || opened.has(id) || known?.includes(id))
  })
  const { save, busy, maySave } = useSave({ may: isOperator, changed: () => read() })
  async function open(id: string) {
    const { done } = await save({
      indicator: 'mask',
      send: () => openAppPay({ pay_type: id }),
      done: t('pages.personal.openSuccess'),
      refused: t('pages.personal.openFail'),
    })
    if (done) opened.add(id)
  }

  return { asked, wallet, status, read, ...useRefresh(read), openProducts, open, busy, mayOpen: maySave }
}
