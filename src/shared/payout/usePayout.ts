import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { getUserWithdrawal, getWithdrawalMoney, userWithdrawal } from '@/api/account'
import { whyLost, type Answer } from '@/api/operation'
import { unionAppID } from '@/deployment'
import { phrase, t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { phone } from '@/platform/phone'
import { stored } from '@/platform/storage'
import { accountKey, agent } from '@/session/agent'
import { decrypt, encrypt } from '@/session/cipher'
import { isOperator } from '@/session/permission'
import { price } from '@/shared/currency'
import { useDecision } from '@/shared/page/useDecision'
import { useFigures } from '@/shared/page/useFigures'
import { useForm } from '@/shared/page/useForm'
import type { Fault } from '@/ui/form/FormRow.vue'
import { toast, useLoading } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import { payoutFee, payoutKinds, type PayoutStyle } from './payoutRules'

interface Consumer {
  uid: string
  openid: string
  name: string
  avatar: string
}
/** A checked payout. Later input doesn't change it. */
export interface Payout {
  style: PayoutStyle
  amount: number
  mobile: string
  /** Missing for a payout to the messaging platform. */
  alipay?: { name: string; account: string }
  /** The account that has this phone number in the consumer mini-program. Only payouts from weighing cabinets need it. */
  consumer?: Consumer
}
type Field = 'phone' | 'amount' | 'realName' | 'aliAccount'

/** The number of payouts sent, from any form. Each makes the balances stale. */
let payoutsSent = 0

/** The signed-in account whose payout has no reply yet. Stored, since the user may close the app meanwhile. */
const pendingPayoutAccount = stored<string>('payout')
let removalTimer: ReturnType<typeof setTimeout> | undefined

const isSignedOut = (answer: Answer<unknown>) => answer.lost === 'signed out'
const say = (text: string) => toast(text, { duration: 2000 })

/** The steps of a payout: balance, checks, fee, consumer account, password, request. */
export function usePayout() {
  const typed = useForm({ kind: 1, way: 0, phone: '', realName: '', aliAccount: '', amount: '' })
  const form = typed.values
  const faults = shallowReactive<Partial<Record<Field, Fault | undefined>>>({})
  const isOnTop = useOnTop()
  const style = computed(() => payoutKinds[form.kind]!.style)
  const isAlipay = computed(() => form.way === 1)

  const balances = useFigures({
    ask: () => ({ style: style.value, payoutsSent }),
    load: ({ style }) => getWithdrawalMoney({ style }),
  })
  let reading = Promise.resolve(false)
  const read = () => (reading = balances.read())
  watch(style, read)
  /** Waits for the balance and the fee's rate. False if they failed to load. */
  async function isKnown() {
    let waited
    do await (waited = reading)
    while (waited !== reading)
    return balances.isRead.value
  }

  const { busy, decide } = useDecision({ form: typed, read, record: ['payout'], may: isOperator })
  if (!busy.value && pendingPayoutAccount.read() === accountKey()) {
    pendingPayoutAccount.remove()
    void ask({ content: t('own.withdrawal.unknown'), showCancel: false }, { stays: true })
  }

  const loading = useLoading()
  /** Blocks the page while it waits. */
  async function waitFor<T>(what: Promise<T>): Promise<T> {
    const end = loading(undefined, { mask: 'exceptBack' })
    const result = await what
    end()
    return result
  }

  /** The payout account for a kind of machine. If its `openid` is empty, none is bound. */
  const boundAccount = (style: PayoutStyle) => (style === 1 ? agent.weight_refund_info : agent.car_refund_info)

  function faultOf(amount: number): readonly [Field, string] | undefined {
    const { balance, ali_balance } = balances.value.value!
    if (amount > Number(isAlipay.value ? ali_balance : balance))
      return ['amount', t('pages.personal.withdrawAmountTip1')]
    if (amount < 1) return ['amount', t('pages.personal.withdrawAmountTip2')]
    const missing = isAlipay.value && (['realName', 'aliAccount'] as const).find(field => !form[field].trim())
    return missing ? [missing, t('pages.personal.withdrawAmountTip3')] : undefined
  }
  function refuse([field, text]: readonly [Field, string]) {
    faults[field] = { text }
    say(text)
  }

  const confirming = shallowRef<Payout>()
  const password = ref('')

  let isBeginning = false
  /** Checks the form and opens the password popup. A second call meanwhile does nothing. */
  async function begin() {
    if (isBeginning) return
    isBeginning = true
    await check().finally(() => (isBeginning = false))
  }
  async function check() {
    if (busy.value) return say(t('own.request.stillSending'))
    for (const field of Object.keys(faults) as Field[]) faults[field] = undefined
    if (!isAlipay.value && !boundAccount(style.value).openid && !phone.openMiniProgram)
      return say(t('tips.notSupportedNow'))
    const mobile = form.phone
    if (mobile.length < 6) return refuse(['phone', t('pages.system.phoneNumTip')])
    if (!form.amount) return refuse(['amount', t('pages.personal.withdrawAmountTip')])
    const amount = Number(form.amount)
    const known = await waitFor(isKnown())
    if (!isOnTop()) return
    if (!known) {
      say(balances.says.value || t('tips.loadFail'))
      return void read()
    }
    const fault = faultOf(amount)
    if (fault) return refuse(fault)

    const { percent, received } = payoutFee(amount, balances.value.value!.rate)
    const payout: Payout = {
      style: style.value,
      amount,
      mobile,
      ...(isAlipay.value && { alipay: { name: form.realName.trim(), account: form.aliAccount.trim() } }),
    }
    if (!(await ask({ content: t('own.withdrawal.fee', [percent, price(received)]) }))) return
    if (payout.style === 1) {
      const answer = await waitFor(getUserWithdrawal({ mobile }))
      if (!isOnTop() || isSignedOut(answer)) return
      if (answer.lost) return say(whyLost(answer))
      if (!answer.ok) return say((answer.state === 0 && answer.msg) || t('pages.personal.openFail'))
      const { login_uid, login_openid, login_nickname, login_avatar } = answer.value
      if (!login_uid && !login_openid) return say(t('pages.personal.openFail')) // a reply without an account
      payout.consumer = {
        uid: String(login_uid ?? ''),
        openid: login_openid ?? '',
        name: login_nickname ?? '',
        avatar: login_avatar ?? '',
      }
    }
    password.value = ''
    confirming.value = payout
  }

  function close() {
    confirming.value = undefined
    password.value = ''
  }

  let bindTimer: ReturnType<typeof setTimeout> | undefined
  /** Opens the mini-program in which the operator binds his account. */
  function bind(payout: Payout) {
    say(t('pages.personal.withdrawTip'))
    clearTimeout(bindTimer)
    bindTimer = setTimeout(() => {
      if (confirming.value === payout && isOnTop())
        phone.openMiniProgram?.({ appId: unionAppID[payout.style - 1]!, path: 'pages/login/login', extra: { step: 2 } })
    }, 2000)
  }

  async function send({ style, amount, mobile, alipay, consumer }: Payout): Promise<Answer<void>> {
    const account = boundAccount(style)
    clearTimeout(removalTimer) // of an earlier payout
    pendingPayoutAccount.write(accountKey())
    const answer = await userWithdrawal({
      amount,
      uid: consumer?.uid ?? '',
      openid: alipay ? (consumer?.openid ?? '') : account.openid,
      pass: encrypt(password.value),
      type: alipay ? 2 : 1,
      name: alipay?.name ?? '',
      number: alipay?.account ?? '',
      style,
      ...(!alipay && { avatar: account.avatar, mobile, wx_name: account.name }),
    })
    if (answer.ok || answer.state === 0 || isSignedOut(answer) || answer.lost === 'aborted') {
      pendingPayoutAccount.remove()
      if (answer.ok) sent()
      else password.value = ''
      return answer
    }
    sent()
    // Delayed: if the reply was lost because the app is closing, the next start still tells the user.
    removalTimer = setTimeout(pendingPayoutAccount.remove, 1000)
    return { ...answer, lost: 'failed' } // any other reply leaves open whether the money was sent
  }
  function sent() {
    payoutsSent++
    close()
  }

  function confirm() {
    const payout = confirming.value!
    if (!password.value) return say(t('pages.system.loginPasswordTip'))
    if (!payout.alipay && !boundAccount(payout.style).openid) return bind(payout)
    void decide({
      indicator: { says: phrase('pages.personal.withdrawing', '...') },
      send: () => send(payout),
      done: t('pages.personal.withdrawSuccess'),
      unknown: t('own.withdrawal.unknown'),
    })
  }

  /** Fills in the phone number that the messaging platform knows. */
  const takePhone = computed(() => {
    const key = agent.agent_info.sessionId?.session_key
    if (!key || !phone.accountPhone) return undefined
    const bytes = (text: string) => Uint8Array.from(atob(text), letter => letter.charCodeAt(0))
    return async () => {
      const answer = await phone.accountPhone!()
      if (!answer) return
      try {
        const decrypted = JSON.parse(decrypt(answer.encryptedData, bytes(key), bytes(answer.iv))) as {
          phoneNumber?: unknown
        }
        if (typeof decrypted.phoneNumber === 'string') form.phone = decrypted.phoneNumber
      } catch {
        say(t('tips.operateError')) // encrypted for an earlier session on the messaging platform
      }
    }
  })

  return {
    form,
    faults,
    style,
    isAlipay,
    balances,
    read,
    begin,
    takePhone,
    confirming,
    /** The recipient. Ignored if the money goes to Alipay. */
    account: computed(() => confirming.value && boundAccount(confirming.value.style)),
    password,
    confirm,
    close,
  }
}
