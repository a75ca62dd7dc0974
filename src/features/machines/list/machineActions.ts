/*
 * Decides which actions a machine, or a batch of machines, offers and which query each passes to
 * the page it opens. An action that doesn't fit the machine is false or undefined in the list, so
 * callers must skip such entries. Most rights are only named in `right`; `toLanes` checks its two
 * itself, because either is enough and the title depends on both. The stock list uses `toLanes`
 * alone.
 */
import type { ListedMachine, MachineRecord } from '@/api/machines'
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { checkOperatePermission } from '@/session/permission'
import { machineQuery } from '@/shared/machines/machineQuery'
import { openLanes } from '@/shared/machines/openLanes'
import type { RowAction } from '@/shared/page/useRowActions'

const { milkTeaType, coffeeType, iceCreamType, juiceType, shareCarType } = machineFamilies

/** A machine from the server's paged list, or from the app's list of all machines. */
export type MachineRow = MachineRecord & Pick<ListedMachine, 'group_name' | 'stamp_price'>

const isOf = (machine: MachineRecord, ...families: number[]) =>
  families.some(family => sameId(machine.machine_has_type, family))
const hasNoScreen = (machine: MachineRecord) => sameId(machine.machine_has_screen, screenKinds.noScreen)

/** The temperature report's `reportType` on the download page. */
const temperatureReport = 5

/** The action that opens a machine's lanes and recipes. The right to either is enough. */
export function toLanes(machine: MachineRow, inStock = false): RowAction | undefined {
  const lanes = checkOperatePermission('channelList')
  // The right to recipes counts only for milk-tea and coffee machines. With that right alone, a
  // vending machine gets no action here.
  const recipes = isOf(machine, milkTeaType, coffeeType) && checkOperatePermission('recipeList')
  if (!lanes && !recipes) return undefined
  return {
    title: t(
      lanes && recipes ? 'pages.machine.recipeAndChannel' : lanes ? 'operate.channelList' : 'operate.recipeList',
    ),
    // Both rights lead to the same call; only the title tells them apart.
    run: () => openLanes(machine, inStock ? 'seeStock' : 'change'),
  }
}

export function machineActions(machine: MachineRow): (RowAction | undefined | false)[] {
  // `machineQuery` gives family and model the names `machine_type` and `machine_dev`, while the
  // record has them as `machine_has_type` and `machine_has_dev`.
  const query = machineQuery(machine)
  const { machine_code, machine_title, machine_id, machine_type, machine_dev } = query
  return [
    { title: t('pages.machine.machineProgress'), run: () => nav.open('managementItem_5/machineFollow/follow', query) },
    {
      title: t('pages.machine.temperatureReport'),
      run: () =>
        nav.open('managementItem_1/downloadReport/downloadReport', {
          reportType: temperatureReport,
          machine_code,
          machine_title,
        }),
    },
    toLanes(machine),
    {
      title: t('operate.editInfo'),
      right: 'editInfo',
      // `useMachineInformation` reads this query. The `machine_id` in it selects the mode for a
      // single machine.
      run: () =>
        nav.open('managementItem_2/setMachineMessage/setMachineMessage', {
          machine_code,
          machine_title,
          machine_id,
          machine_type,
          machine_dev,
          machine_state: machine.machine_off_state,
          place_id: machine.machine_place_id,
        }),
    },
    !hasNoScreen(machine) && {
      title: t('pages.login.changePassword'),
      right: 'parameterSetting',
      // `machine_message` is an object inside the query and arrives at the page as JSON text.
      run: () =>
        nav.open('managementItem_2/paraMessage/paraMessage', {
          ...query,
          machine_message: {
            machine_code,
            machine_state: machine.machine_off_state,
            machine_type,
            machine_dev,
          },
        }),
    },
    {
      title: t('operate.remoteControl'),
      right: 'remoteControl',
      // `screen` stands before the spread, so a `screen` in `query` would replace it.
      run: () =>
        nav.open('managementItem_2/remoteControl/remoteControl', {
          screen: machine.machine_has_screen,
          ...query,
        }),
    },
  ]
}

/** The parameters page receives one of these families if all machines belong to it, otherwise family 1. */
const batchFamilies = [iceCreamType, juiceType, milkTeaType]

/**
 * The actions for several machines at once. No page offers them, since saving the information of several machines would empty
 * their group, place and contact.
 */
export function batchActions(machines: readonly MachineRecord[]): (RowAction | false)[] {
  // One machine without a screen is enough to drop the parameters action for the whole batch.
  const noScreen = machines.some(hasNoScreen)
  return [
    {
      title: t('operate.editInfo'),
      // With `has_screen` 2 the information form starts as one for machines without a screen, so a
      // reported address can't be chosen there.
      run: () =>
        nav.open('managementItem_2/setMachineMessage/setMachineMessage', {
          has_screen: noScreen ? 2 : 1,
          machine_ids: machines.map(machine => machine.machine_id),
        }),
    },
    !noScreen &&
      !machines.some(machine => isOf(machine, shareCarType)) && {
        title: t('pages.login.changePassword'),
        // `find` takes the first family that all machines share: two machines of family 3 give 3,
        // one of family 3 and one of family 1 give 1. For an empty batch `every` is true, so the
        // first family of the list would be passed.
        run: () =>
          nav.open('managementItem_2/paraMessage/paraMessage', {
            operate: 1,
            machine_type: batchFamilies.find(family => machines.every(machine => isOf(machine, family))) ?? 1,
            code_list: machines.map(machine => machine.machine_code),
          }),
      },
  ]
}
