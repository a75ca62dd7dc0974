import { getRoleListNew, roleDel, roleStart, roleStop, type RoleRecord } from '@/api/administration'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { toggleAction } from '../enabled'

export function useRoles() {
  const list = usePagedList<RoleRecord>({
    load: (page, keyword) => getRoleListNew({ page, keyword, state: '' }),
    endsOn: 'empty',
    idOf: role => role.id,
  })
  onPageShow(() => void list.reload())

  const { save } = useSave({ changed: () => list.reload({ changed: true }) })

  const { sheet, openerOf } = useRowActions<RoleRecord>(
    role => role.title,
    role => {
      const { id, title } = role
      const change = (saving: Saving<void>) => save({ called: title, rows: [id], indicator: true, ...saving })
      return [
        {
          title: t('common.edit'),
          right: 'roleEdit',
          run: () => nav.open('managementItem_21/roleDetail/roleDetail', { role }),
        },
        {
          title: t('pages.system.assignAccount'),
          right: 'roleEdit',
          run: () => nav.open('managementItem_21/accountNum/accountNum', { role_id: id, role_title: title }),
        },
        toggleAction(role, { right: 'roleEdit', stop: () => roleStop({ id }), start: () => roleStart({ id }), change }),
        {
          title: t('common.delete'),
          right: 'roleDelete',
          danger: true,
          run: () => change({ question: t('own.ask.deleteRole'), danger: true, send: () => roleDel({ id }) }),
        },
      ]
    },
    row => row.id,
  )
  return { ...list, sheet, openerOf, add: () => nav.open('managementItem_21/roleDetail/roleDetail') }
}
