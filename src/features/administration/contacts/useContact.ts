/*
 * Holds the state of the contact editor: it turns a stored contact into form values, checks them,
 * and turns them back into the fields to send. The record in the query parameter `service_item`
 * decides whether a contact is edited or created, and with that the id, the required right and the
 * treatment of an empty remark. Service hours pass through `hoursOf` on the way in and `digitsOf`
 * on the way out, so these two must stay inverse.
 */
import { changeService, getServiceList, type CustomerServiceRecord } from '@/api/administration'
import type { Range } from '@/domain/period'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { inParts } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'

/** Reads service hours: "08301800" is 08:30 to 18:00. */
function hoursOf(digits: string): Range {
  // Padding restores lost leading zeros: "8301800" becomes "08301800". An empty text becomes eight
  // zeros, thus 00:00 to 00:00. The defaults apply where the text holds too few pairs of digits.
  const [from = '00', fromMinute = '00', to = '00', toMinute = '00'] = digits.padStart(8, '0').match(/\d\d/g) ?? []
  return { first: `${from}:${fromMinute}`, last: `${to}:${toMinute}` }
}
/**
 * "08:30" and "18:00" become "08301800".
 */
const digitsOf = ({ first, last }: Range) => (first + last).replaceAll(':', '')

export function useContact() {
  const old = usePageQuery().json<CustomerServiceRecord>('service_item')
  // No record, no id and an id of 0 all count as new, since `Number` gives NaN or 0 for them.
  const isNew = !Number(old?.customer_id)
  const form = useForm(
    { title: '', mobile: '', picture: '', qr: '', remark: '', hours: hoursOf('') },
    { hours: inParts() },
  )
  const contact = form.values
  const { scroll, foot, faults, save } = useEditor({
    form,
    // The handed record may be outdated by now, so the current rows are requested as well.
    load: async () => handedRow(old!, 'customer_id', await getServiceList()),
    fill: ({ customer_title, customer_mobile, customer_pic, customer_qr, customer_remark, customer_time }) => ({
      title: customer_title || '',
      mobile: customer_mobile || '',
      picture: customer_pic || '',
      qr: customer_qr || '',
      remark: customer_remark || '',
      hours: hoursOf(customer_time || ''),
    }),
    handed: old,
    isNew,
    record: isNew ? undefined : ['contact', old!.customer_id],
    called: () => contact.title,
    may: isNew ? 'customerServiceAdd' : 'customerServiceEdit',
  })
  const confirm = () =>
    save({
      // Keep the order of the fields on the page: the user is told about the first gap first.
      checks: () => [
        !contact.title && { text: t('pages.customerService.nameTip'), at: 'title' },
        !contact.mobile && { text: t('tips.pleaseFillInPhone'), at: 'mobile' },
        !contact.picture && { text: t('pages.customerService.avatarTip1'), at: 'picture' },
        !contact.qr && { text: t('pages.customerService.qrcodeTip'), at: 'qr' },
      ],
      indicator: 'mask',
      // An empty remark is left out for a new contact, but sent as '' for an existing one, because
      // that is how a user removes a remark.
      send: () =>
        changeService({
          customer_id: isNew ? 0 : old!.customer_id,
          customer_title: contact.title,
          customer_mobile: contact.mobile,
          customer_pic: contact.picture,
          customer_qr: contact.qr,
          customer_remark: contact.remark || (isNew ? undefined : ''),
          customer_time: digitsOf(contact.hours),
        }),
      creates: isNew,
      done: t('tips.operateSuccess'),
      backAfter: 700,
    })
  return { contact, scroll, foot, faults, confirm }
}
