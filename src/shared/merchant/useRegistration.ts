import { watch } from 'vue'
import { t } from '@/language'
import { isOperator } from '@/session/permission'
import type { SavedForm } from '../page/useForm'
import { useSave, type Saving } from '../page/useSave'

/**
 * Sends an operator's registration with a payment provider. It is one thing, whichever form sends it: two at a time would leave
 * the last to arrive. Where his money goes is no business of his staff. What is said of a field of `form` goes when it changes.
 * Its pages show nothing of what the server has: without a reply, the wallet leads to that.
 */
export function useRegistration(form?: SavedForm & { values: object }) {
  const saving = useSave({ form, about: ['registration'], may: isOperator })
  const { faults } = saving
  watch(
    (): Record<string, unknown> => ({ ...form?.values }),
    (now, before) => {
      for (const at of Object.keys(faults)) if (now[at] !== before[at]) faults[at] = undefined
    },
  )
  const save = <T>(registration: Saving<T>) =>
    saving.save({ unknown: t('own.request.unknownIn', [t('pages.personal.myWallet')]), ...registration })
  return { ...saving, save }
}
