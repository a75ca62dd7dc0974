import { computed } from 'vue'
import { checkAgentData, notRegistered, registerPayment, type SecondRegistration } from '@/api/merchant'
import { orElse, whyLost, type Answer } from '@/api/operation'
import { phrase, t, type TextKey } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { phone } from '@/platform/phone'
import { useRegistration } from '@/shared/merchant/useRegistration'
import { checksOf } from '@/shared/page/formFault'
import { onSeenAgain } from '@/shared/page/onSeenAgain'
import { useForm } from '@/shared/page/useForm'
import { useRecord } from '@/shared/page/useRecord'
import { toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import { useLeave } from '@/ui/overlay/lastTap'

/** The text and the button by state: -1 not registered, 0 in review, 1 failed. A registered operator needs no button. */
const stateViews: Record<number, { says?: () => string; button: TextKey }> = {
  [-1]: { button: 'common.submit' },
  0: { says: () => t('pages.personal.applyTip4'), button: 'common.submit' },
  1: {
    says: () => phrase('pages.personal.openFail', '，', 'pages.personal.reApplyData'),
    button: 'pages.personal.reApplyData',
  },
}

/** Operators register on the second payment provider's website. The server returns the link for a phone number. */
export function useSecondProvider() {
  const form = useForm({ mobile: '' })
  const { values, take } = form
  const { value, read, scroll } = useRecord<SecondRegistration>(
    async (): Promise<Answer<SecondRegistration>> => {
      const answer = await checkAgentData()
      if (!answer.ok && answer.msg) toast(answer.msg)
      return orElse(Promise.resolve(answer), value.value ?? notRegistered)
    },
    ({ mobile }) => take({ mobile }),
  )
  onPageShow(() => void read())
  onSeenAgain(() => void read()) // the user may return from the provider's website

  const { save, busy, maySave, faults } = useRegistration(form)
  const leave = useLeave()

  async function register() {
    const { mobile } = values
    const { value: link } = await save({
      checks: () => checksOf([!values.mobile && { at: 'mobile', text: 'pages.personal.registerPhoneTip' }]),
      indicator: true,
      send: () => registerPayment({ mobile }),
      unknown: whyLost, // suggests another attempt: a second link does no harm
    })
    if (link === undefined) return
    const copies = await ask({ content: t('tips.copyRegisterUrl'), confirmText: t('common.copy') })
    if (!copies) return
    if (!(await phone.copy(link))) return toast(t('tips.operateError'), { icon: 'error' })
    toast(t('tips.copySuccess'), { icon: 'success' })
    setTimeout(leave, 1500)
  }

  const stateView = computed(() => stateViews[value.value?.state ?? -1])
  return { form: values, record: value, scroll, stateView, register, busy, maySave, faults }
}
