/*
 * Lists the accounts and builds the actions of a row. Starting, stopping and deleting go through
 * `change`, which gives `save` the account's name and row, and `changed` then reloads the list.
 * Editing opens another page, and its result appears because the list reloads whenever this page
 * is shown. A new password is left to the caller's `changePassword`.
 */
import { accountStart, accountStop, deleteAccount, type SubAccountRecord } from '@/api/administration'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { toggleAction } from '../enabled'
import { accountRows, nameOf } from './accountRows'

export function useAccounts(changePassword: (account: SubAccountRecord) => void) {
  const list = usePagedList(accountRows)
  onPageShow(() => void list.reload())

  const { save } = useSave({ changed: () => list.reload({ changed: true }) })

  const { sheet, openerOf } = useRowActions<SubAccountRecord>(
    nameOf,
    account => {
      const { id } = account
      // `saving` is spread last, so an action can add its request and question or replace one of
      // these defaults.
      const change = (saving: Saving<void>) =>
        save({ called: nameOf(account), rows: [id], indicator: true, done: t('tips.operateSuccess'), ...saving })
      return [
        {
          title: t('common.edit'),
          right: 'accountEdit',
          run: () => nav.open('managementItem_21/accountNumDetail/accountNumDetail', { id }),
        },
        toggleAction(account, {
          right: 'accountEdit',
          stop: () => accountStop({ id }),
          start: () => accountStart({ id }),
          change,
        }),
        { title: t('pages.login.changePassword'), right: 'accountEdit', run: () => changePassword(account) },
        {
          title: t('common.delete'),
          right: 'accountDelete',
          danger: true,
          run: () =>
            change({
              question: t('own.ask.deleteAccount'),
              danger: true,
              send: () => deleteAccount({ id }),
              refused: t('tips.operateError'),
            }),
        },
      ]
    },
    row => row.id,
  )
  // Opens the editor without an `id`, which makes it create an account.
  return { ...list, sheet, openerOf, add: () => nav.open('managementItem_21/accountNumDetail/accountNumDetail') }
}
