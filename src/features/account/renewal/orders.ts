import type { RenewalOrder } from '@/api/account'
import { t } from '@/language'

export function stateOf({ orders_state }: RenewalOrder): { state: string; tone: 'on' | 'warn' | undefined } {
  if (Number(orders_state) === 20) return { state: t('pages.personal.paid'), tone: 'on' }
  if (Number(orders_state) === 30) return { state: t('pages.refund.refundSuccess'), tone: undefined }
  return { state: t('pages.personal.noPay'), tone: 'warn' }
}
