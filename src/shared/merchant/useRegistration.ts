import { isOperator } from '@/session/permission'
import { useSave } from '../page/useSave'

/**
 * Sends an operator's registration with a payment provider. It is one thing, whichever form sends it: two at a time would leave
 * the last to arrive. Where his money goes is no business of his staff.
 */
export const useRegistration = () => useSave({ about: ['registration'], may: isOperator })
