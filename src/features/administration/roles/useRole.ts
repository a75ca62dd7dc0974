import { createRoleNew, getRoleInfo, updateRoleNew, type RoleRecord } from '@/api/administration'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { isGranted, isMainAccount } from '@/session/permission'
import { useEditor } from '@/shared/page/useEditor'
import { byIds } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { states } from '../enabled'
import { idsOf, rightsTree, withoutOrphans } from './rights'

export function useRole() {
  const old = usePageQuery().json<RoleRecord>('role')
  const isNew = !Number(old?.id)
  /** Users can grant only rights that they hold. `isMainAccount` is also true for some clerks, who can grant none. */
  const tree = rightsTree(node => isGranted(node) && (!isMainAccount() || agent.agent_info.identity === 1))

  const form = useForm(
    { title: '', state: states.enabled, rights: [] as readonly number[] },
    {
      rights(mine, base, theirs, onConflict) {
        const wanted = byIds(mine, base, theirs)
        const valid = withoutOrphans(wanted, theirs)
        const rights = wanted.filter(right => theirs.includes(right) || valid.includes(right))
        // The user has granted a right whose page or group somebody else has removed from the role.
        if (rights.length < wanted.length) onConflict()
        return rights
      },
    },
  )
  const role = form.values
  const { value, scroll, foot, faults, save } = useEditor({
    form,
    load: () => getRoleInfo({ id: old!.id }),
    // The role in the address may be outdated, so it only fills gaps.
    fill: ({ title, state, rule_id }) => ({
      title: title || old!.title || '',
      state: Number(state) || Number(old!.state) || states.stopped,
      rights: idsOf(rule_id),
    }),
    conflictText: 'own.roleDetail.takenBack',
    isNew,
    called: () => role.title,
    may: isNew ? 'roleAdd' : 'roleEdit',
    ...(!isNew && { record: ['role', old!.id] }),
  })
  const fields = () => ({
    title: role.title,
    state: role.state,
    // A removed page also takes along operations that the user can't see. Not earlier: he might have restored the page.
    rule_id: withoutOrphans(role.rights, idsOf(value.value?.rule_id ?? '')).join(','),
  })
  const confirm = () =>
    save({
      checks: () => [!role.title && { text: t('pages.system.roleNameTip1'), at: 'title' }],
      indicator: 'mask',
      send: () => (isNew ? createRoleNew(fields()) : updateRoleNew({ ...fields(), id: old!.id })),
      creates: isNew,
      done: t('tips.operateSuccess'),
      backAfter: 700,
    })
  return { tree, role, scroll, foot, faults, confirm }
}
