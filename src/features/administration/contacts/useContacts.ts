/*
 * Supplies the contact list page with its rows, its search and the actions of a row. The list is
 * loaded as a whole and searched by the contact's title. Editing and assigning machines open other
 * pages, so the list reloads whenever the page is shown again; a deletion stays on the page and
 * reloads through `changed`. `customer_id` identifies a row for the list, the deletion and the
 * actions alike.
 */
import { delService, getServiceList, type CustomerServiceRecord } from '@/api/administration'
import { matchesSearch } from '@/domain/search'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'

/** The customer service contacts that machines show to customers. */
export function useContacts() {
  const list = useWholeList<CustomerServiceRecord>({
    load: () => getServiceList(),
    idOf: contact => contact.customer_id,
    matches: (contact, text) => matchesSearch(contact.customer_title, text),
  })
  // The editor and the page that assigns machines can both change what the rows show, such as the
  // number of machines.
  onPageShow(() => void list.reload())

  const { save } = useSave({ changed: () => list.reload({ changed: true }) })
  const remove = ({ customer_id, customer_title }: CustomerServiceRecord) =>
    save({
      called: customer_title,
      rows: [customer_id],
      question: t('own.ask.deleteContact'),
      danger: true,
      send: () => delService({ customer_id }),
    })

  const { sheet, openerOf } = useRowActions<CustomerServiceRecord>(
    contact => contact.customer_title,
    contact => [
      {
        title: t('common.edit'),
        right: 'customerServiceEdit',
        // Hands over the whole record, not just its id: `useContact` reads it from `service_item`.
        run: () => nav.open('managementItem_17/serviceDetail/serviceDetail', { service_item: contact }),
      },
      {
        title: t('operate.distributionEquipment'),
        right: 'customerServiceDistributionEquipment',
        run: () =>
          nav.open('managementItem_12/salesPromotionAdd/salesSelectEquip', {
            disabled: 0,
            service_id: contact.customer_id,
          }),
      },
      { title: t('common.delete'), right: 'customerServiceDelete', danger: true, run: () => remove(contact) },
    ],
    row => row.customer_id,
  )
  return { ...list, sheet, openerOf }
}
