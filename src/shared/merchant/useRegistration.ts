import { watch } from 'vue'
import { isOperator } from '@/session/permission'
import { useSave } from '../page/useSave'

/**
 * Sends an operator's registration with a payment provider. It is one thing, whichever form sends it: two at a time would leave
 * the last to arrive. Where his money goes is no business of his staff. What is said of a field of `form` goes when it changes.
 */
export function useRegistration(form: object = {}) {
  const saving = useSave({ about: ['registration'], may: isOperator })
  const { faults } = saving
  watch(
    (): Record<string, unknown> => ({ ...form }),
    (now, before) => {
      for (const at of Object.keys(faults)) if (now[at] !== before[at]) faults[at] = undefined
    },
  )
  return saving
}
