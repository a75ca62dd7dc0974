import type { RecognisedText } from '@/api/merchant'
import { usePapers } from '@/shared/merchant/usePapers'
import { dayOf, type Identity } from './merchantRecord'

/** The two sides of an identity card. What was read shows once there is something of both. */
export function useIdentityPapers(form: Identity, confirmText?: () => string) {
  const { paper } = usePapers(form)
  const show = (isWhole: unknown) => {
    form.showsIdentity ||= Boolean(isWhole)
    return Boolean(isWhole)
  }
  const more = confirmText && { confirmText }
  return {
    front: paper('add_idcard_front', {
      kind: 'identityFront',
      fill: ({ name, id }: RecognisedText) => ({ add_idcard_name: name, add_idcard_number: id }),
      filled: () => show(form.firstDay && form.lastDay),
      ...more,
    }),
    back: paper('add_idcard_reverse', {
      kind: 'identityBack',
      fill: ({ start_date, end_date }: RecognisedText) => ({ firstDay: dayOf(start_date), lastDay: dayOf(end_date) }),
      filled: () => show(form.add_idcard_name && form.add_idcard_number),
      ...more,
    }),
  }
}
