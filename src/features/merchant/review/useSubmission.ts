import { ref } from 'vue'
import type { MerchantRecord } from '@/api/account'
import { saveData } from '@/api/merchant'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useRegistration } from '@/shared/merchant/useRegistration'
import { toast } from '@/ui/notice'
import { tell } from '@/ui/overlay/dialog'
import { storedApplication, storedShop } from '../mainland/merchantRecord'

const accepted = '已接收,待审核'
const needsBankCode = 10

/** Hands in a merchant's record, with the interbank number of his branch where the server doesn't find it. */
export function useSubmission() {
  const { save, busy, maySave } = useRegistration()
  const isOnTop = useOnTop()
  const isAsking = ref(false)
  const bankCode = ref('')

  async function submit(record: MerchantRecord) {
    let state: number | undefined
    const { done } = await save({
      indicator: 'mask',
      async send() {
        const answer = await saveData({
          ...storedApplication(record),
          ...storedShop(record),
          agreeProtocol: 3,
          bkCode: bankCode.value || undefined,
        })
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
    await tell(msg || t('tips.submitError'))
    if (state === needsBankCode && isOnTop()) isAsking.value = true
  }
  const submitWithCode = (record: MerchantRecord) =>
    bankCode.value ? void submit(record) : toast(t('pages.personal.interbankNumberTip'), { duration: 2000 })

  return { busy, maySave, submit, isAsking, bankCode, submitWithCode }
}
