import { ref, type Ref } from 'vue'
import type { MerchantRecord } from '@/api/account'
import { saveData } from '@/api/merchant'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useRegistration } from '@/shared/merchant/useRegistration'
import { same } from '@/shared/page/merges'
import { toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import { storedApplication, storedShop } from '../mainland/merchantRecord'
import { readFilled } from '../mainland/readMerchant'

/** This message means success, whatever the reply's `state`. */
const accepted = '已接收,待审核'
const needsBankCode = 10

const handedIn = (record: Partial<MerchantRecord>) => ({
  ...storedApplication(record as MerchantRecord),
  ...storedShop(record),
})

/** Submits the merchant record that the user sees. Asks for the bank's interbank number if the server needs it. */
export function useSubmission(record: Ref<Partial<MerchantRecord> | undefined>) {
  const { save, busy, maySave } = useRegistration()
  const isOnTop = useOnTop()
  const isAsking = ref(false)
  const bankCode = ref('')

  async function submit() {
    const seen = handedIn(record.value!)
    const hasChanged = () => !same(handedIn(record.value!), seen)
    let state: number | undefined
    const { done } = await save({
      async reload() {
        const answer = await readFilled()
        if (answer.ok) record.value = answer.value
        if (hasChanged()) {
          isAsking.value = false
          bankCode.value = '' // the bank's branch may have changed
        }
        return answer
      },
      checks: () => [hasChanged() && t('own.request.changed')],
      indicator: 'mask',
      async send() {
        const answer = await saveData({ ...seen, agreeProtocol: 3, bkCode: bankCode.value || undefined })
        state = answer.state
        return answer.msg === accepted ? { ...answer, ok: true, value: undefined } : answer
      },
      done: () => (isOnTop() ? '' : t('tips.submitSuccess')),
      refused(msg) {
        void explain(msg, state)
        return undefined
      },
    })
    if (!done) return
    isAsking.value = false
    if (isOnTop()) void nav.open('profile/updateSuccess/updateSuccess')
  }
  async function explain(msg: string, state?: number) {
    await ask({
      title: t('pages.personal.merchantInformation'),
      content: msg || t('tips.submitError'),
      showCancel: false,
    })
    if (state === needsBankCode && isOnTop()) isAsking.value = true
  }
  const submitWithCode = () =>
    bankCode.value ? void submit() : toast(t('pages.personal.interbankNumberTip'), { duration: 2000 })

  return { busy, maySave, submit, isAsking, bankCode, submitWithCode }
}
