import { computed, ref, shallowRef, watch } from 'vue'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { machineDevData } from '@/shared/machines/kinds'
import { handleIsShowDrawer } from '@/ui/drawer'
import type { DrawerResult } from './drawerRows'
import { everyMachine, machineMatches, type MachineChoice } from './machineMatches'
import { clerkName } from './machines'
import { useMachines, type MachineSource } from './useMachines'

interface MachineFilterOptions extends MachineSource {
  /** Runs when the user has filtered or searched: a page whose rows come from the server asks for them again. */
  handleRefresh?: () => void
  /** The most machines that may be marked; 0 is no limit. */
  selectLimit?: number
  /** The drawer lists machines by their codes alone. */
  codesOnly?: boolean
}

const listed = ['machine_code', 'place_id', 'group_id', 'staff_id'] as const

/**
 * The account's machines with filter drawer, search and marks. Bind `drawer` to `DrawerDetailTwo`, `scroll` to
 * `ScrollList`, and the two search handlers to `InputSearch`.
 */
export function useMachineFilter({ handleRefresh, selectLimit = 0, codesOnly, ...source }: MachineFilterOptions = {}) {
  const { machines: equip_list_copy, owners, loading, finished, refresh, failed, reload } = useMachines(source)
  const isOperator = agent.agent_info.identity === 1

  // What the drawer offers behind "all", row by row.
  const ids = computed(() => ({
    machine_code: equip_list_copy.value.map(machine => machine.machine_code),
    place_id: owners.value.places.map(place => place.place_id),
    group_id: owners.value.groups.map(group => group.group_id),
    staff_id: isOperator ? owners.value.clerks.map(clerk => clerk.staff_id) : [],
  }))
  const choice = shallowRef<MachineChoice>(everyMachine)
  const positionOf = (field: (typeof listed)[number]) =>
    choice.value[field] === '' ? 0 : 1 + ids.value[field].findIndex(id => sameId(id, choice.value[field]))
  // What has been deleted meanwhile can't be chosen any more.
  watch(ids, () => {
    for (const field of listed)
      if (choice.value[field] !== '' && !positionOf(field)) choice.value = { ...choice.value, [field]: '' }
  })

  let typed = ''
  const search_val = ref('')
  const scroll_top = ref(0)
  const equip_list = computed(() => equip_list_copy.value.filter(machineMatches(choice.value, search_val.value)))

  /** Narrows the machines to what the drawer chose, if it did, and to the typed text. */
  function handleDetermine(result?: DrawerResult) {
    if (result) {
      close()
      const [state = 0, code = 0, place = 0, group = 0, clerk = 0, family = 0, model = 0] = result.flatMap(
        row => row.index,
      )
      choice.value = {
        machine_state: state,
        machine_code: ids.value.machine_code[code - 1] ?? '',
        place_id: ids.value.place_id[place - 1] ?? '',
        group_id: ids.value.group_id[group - 1] ?? '',
        staff_id: ids.value.staff_id[clerk - 1] ?? '',
        machine_has_type: family,
        machine_type_2: model,
      }
    }
    search_val.value = typed
    scroll_top.value-- // a list moves only when its position changes, and stops at the top
    handleRefresh?.()
  }

  const { isShowDrawer, handleIsShowDrawer: openDrawer, close } = handleIsShowDrawer()
  const { drawerDetailTwoData } = machineDevData()
  const drawerDetail = computed(() => {
    const all = t('common.all')
    const { places, groups, clerks } = owners.value
    return [
      { title: t('pages.machine.machineState'), drawerPicker: [all, t('machine.online'), t('machine.offline')] },
      {
        title: t('components.select.deviceID'),
        drawerPicker: [
          all,
          ...equip_list_copy.value.map(({ machine_code, machine_title }) =>
            codesOnly ? machine_code : `${machine_code} (${machine_title})`,
          ),
        ],
      },
      {
        title: t('pages.machine.place'),
        drawerPicker: [all, ...places.map(place => place.place_title)],
        key: 'place',
      },
      {
        title: t('components.select.deviceGroup'),
        drawerPicker: [all, ...groups.map(group => group.group_title)],
        key: 'group',
      },
      {
        title: t('pages.replenish.replenishmentClerk'),
        drawerPicker: [all, ...(isOperator ? clerks.map(clerkName) : [])],
      },
    ]
  })
  const drawer = computed(() => ({
    show: isShowDrawer.value,
    drawerDetail: drawerDetail.value,
    drawerDetailTwo: drawerDetailTwoData.value,
    chosen: [choice.value.machine_state, ...listed.map(positionOf)],
    chosenKind: [choice.value.machine_has_type, choice.value.machine_type_2] as const,
    onClose: close,
    onHandleDetermine: handleDetermine,
  }))

  const select_count = computed(() => equip_list_copy.value.filter(machine => machine.checked).length)

  return {
    /** The machines that the filter leaves. */
    equip_list,
    /** Every machine, with its mark: marks also hold where the filter hides them. */
    equip_list_copy,
    equip_online: computed(() => equip_list.value.filter(machine => sameId(machine.machine_off_state, 2)).length),
    select_count,
    select_all: computed(() => select_count.value === equip_list_copy.value.length),

    /** What the drawer chose. */
    choice,
    /** The text that was searched for. */
    search_val,
    drawer,
    handleIsShowDrawer: openDrawer,
    handleDetermine,
    /** Hears every change of the search box; a cleared box shows all machines again. */
    handleSearchInput(text: string) {
      typed = text
      if (!text) handleDetermine()
    },
    handleSearch(text: string) {
      typed = text
      if (text) handleDetermine()
    },

    /** Marks every machine, or none. */
    handleSelectAll(checked: boolean) {
      equip_list_copy.value = equip_list_copy.value.map(machine => ({ ...machine, checked }))
    },
    /** Marks a machine, within the limit, or takes its mark away. */
    handleSelectEquip(code: string) {
      const chosen = equip_list_copy.value.find(machine => machine.machine_code === code)
      if (!chosen || (!chosen.checked && selectLimit > 0 && select_count.value >= selectLimit)) return
      equip_list_copy.value = equip_list_copy.value.map(machine =>
        machine === chosen ? { ...machine, checked: !machine.checked } : machine,
      )
    },

    /** Brings a `ScrollList` back to its top whenever the user has filtered; part of `scroll`. */
    scroll_top,
    scroll: computed(() => ({
      loading: loading.value,
      finished: finished.value,
      refresh: refresh.value,
      failed: failed.value,
      scroll_top: scroll_top.value,
      onOnrefresh() {
        refresh.value = true
        void reload()
      },
    })),
    /** Loads the machines again, which takes every mark away. */
    reload,
  }
}

export type MachineFilter = ReturnType<typeof useMachineFilter>
