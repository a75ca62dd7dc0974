/*
 * Drives the list of machine groups: it loads all groups, searches them by title, and adds,
 * renames and deletes them. `naming` holds the group whose name is being entered, for a new group
 * as well as for a rename; the row actions or `add` set it, and `saveName` sends it. Saves go
 * through one `useSave`, which is given the list's reload for changes.
 */
import { ref } from 'vue'
import { changeMachineGroup, delMachineGroup, type GroupRecord } from '@/api/machines'
import { matchesSearch } from '@/domain/search'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { getGroups } from '@/shared/machines/machineLookups'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'

/**
 * No id yet. Being falsy, it also makes `saveName` identify the row by its title.
 */
const newGroup = 0

export function useMachineGroups() {
  const list = useWholeList<GroupRecord>({
    load: getGroups,
    idOf: group => group.group_id,
    matches: (group, text) => matchesSearch(group.group_title, text),
  })
  const { save } = useSave({ changed: list.reload })

  // Undefined while no name is being entered. A rename works on a copy of the group, so typing
  // doesn't touch the row in the list.
  const naming = ref<{ group_id: number | string; group_title: string }>()

  async function saveName() {
    const { group_id, group_title } = naming.value!
    await save({
      called: group_title,
      rows: [group_id || group_title],
      // Looks through all loaded groups rather than the search results, so that a name hidden by
      // the search still counts as taken.
      checks: () => [
        !group_title && { text: t('pages.machine.groupNameTip'), duration: 1500 },
        list.all.value.some(group => group.group_title === group_title) && t('pages.machine.groupMachineTip'),
      ],
      indicator: true,
      // The dialog closes only here, once the checks have passed; a refused name stays open for
      // correction. Id and title were read out before, so clearing `naming` doesn't lose them.
      send() {
        naming.value = undefined
        return changeMachineGroup({ group_id, group_title })
      },
      creates: group_id === newGroup && [group_title],
      done: t('tips.operateSuccess'),
    })
  }

  async function remove({ group_id, group_title }: GroupRecord) {
    await save({
      called: group_title,
      rows: [group_id],
      question: t('own.ask.deleteGroup'),
      danger: true,
      send: () => delMachineGroup({ group_id }),
    })
  }

  const { sheet, openerOf } = useRowActions<GroupRecord>(
    group => group.group_title,
    group => [
      { title: t('common.edit'), right: 'groupEdit', run: () => (naming.value = { ...group }) },
      {
        title: t('operate.distributionEquipment'),
        right: 'groupEquipment',
        run: () =>
          nav.open('managementItem_12/salesPromotionAdd/salesSelectEquip', { disabled: 0, group_id: group.group_id }),
      },
      { title: t('common.delete'), right: 'groupDelete', danger: true, run: () => remove(group) },
    ],
    row => row.group_id,
  )

  return {
    ...list,
    naming,
    add: () => (naming.value = { group_id: newGroup, group_title: '' }),
    saveName,
    sheet,
    openerOf,
  }
}
