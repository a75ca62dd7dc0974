import type { RecognisedText } from '@/api/merchant'
import { shownDay } from '@/domain/dates'
import { usePapers, type PaperForm } from '@/shared/merchant/usePapers'
import { forEver, type Identity } from './merchantRecord'

/** A day as the server has read it from a card. */
const readDay = (text: string) => (text === forEver || /^\d{8}$/.test(text) ? shownDay(text) : '')

/** The two sides of an identity card. Their data shows once both have been read. */
export function useIdentityPapers(draft: PaperForm<Identity>, confirmText?: () => string) {
  const form = draft.values
  const { paper } = usePapers(draft)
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
      fill: ({ start_date, end_date }: RecognisedText) => ({
        firstDay: readDay(start_date),
        lastDay: readDay(end_date),
      }),
      filled: () => show(form.add_idcard_name && form.add_idcard_number),
      ...more,
    }),
  }
}
