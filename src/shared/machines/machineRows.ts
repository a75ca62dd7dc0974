/*
 * Builds the rows of the machine filter from the loaded machines and the shared lookup lists.
 * Options are computed during the call, so a caller needs to call again after a list has changed.
 * A list that hasn't loaded gives `undefined` options, unlike a loaded one without entries, and
 * the row's `read` is the way to request it.
 */
import { screenKinds } from '@/domain/machineFamilies'
import { t } from '@/language'
import { isClerk } from '@/session/permission'
import type { OptionRow } from '@/ui/filter/filterRows'
import { familyOptions, modelOptions } from './kinds'
import { clerkName, type Machine } from './machineLookups'
import { allMachines, lookups, readLookups, type MachineSource } from './machineSource'

export type MachineRowKey = 'state' | 'machine' | 'place' | 'group' | 'clerk' | 'family' | 'screen'

interface MachineRowsOptions {
  /** By default the machines of the account. */
  source?: MachineSource
  /** Whether the page shows a machine. */
  belongs?: (machine: Machine) => boolean
  /** Lists machines by their codes only. */
  codesOnly?: boolean | undefined
}

/** The given rows of the machine filter. */
export function machineRows(
  keys: readonly MachineRowKey[],
  { source = allMachines, belongs = () => true, codesOnly }: MachineRowsOptions = {},
): OptionRow[] {
  const { machines, status, refresh } = source
  // These come from the shared lists, whatever `source` is given.
  const { places, groups, clerks } = lookups.value
  // Functions, so that a row costs nothing unless its key is asked for; the machines may be many.
  const rows: Record<MachineRowKey, () => Omit<OptionRow, 'key'>> = {
    state: () => ({
      title: t('pages.machine.machineState'),
      options: [
        { value: 2, text: t('machine.online') },
        { value: 1, text: t('machine.offline') },
      ],
    }),
    machine: () => ({
      title: t('components.select.deviceID'),
      options:
        status.value === 'ready'
          ? machines.value.filter(belongs).map(({ machine_id, machine_code, machine_title }) => ({
              value: machine_id,
              text: codesOnly ? machine_code : `${machine_code} (${machine_title})`,
            }))
          : undefined,
      // Retries after a failure only, so a load that is under way isn't started twice.
      read: () => status.value === 'failed' && refresh(),
    }),
    place: () => ({
      title: t('pages.machine.place'),
      options: places?.map(place => ({ value: place.place_id, text: place.place_title })),
      read: readLookups,
    }),
    group: () => ({
      title: t('components.select.deviceGroup'),
      options: groups?.map(group => ({ value: group.group_id, text: group.group_title })),
      read: readLookups,
    }),
    clerk: () => ({
      title: t('pages.replenish.replenishmentClerk'),
      options: isClerk() ? [] : clerks?.map(clerk => ({ value: clerk.staff_id, text: clerkName(clerk) })),
      read: readLookups,
    }),
    family: () => ({
      title: t('components.select.deviceType'),
      options: familyOptions(),
      then: { key: 'model', options: modelOptions },
    }),
    screen: () => ({
      title: t('components.select.deviceType'),
      options: [
        { value: screenKinds.isScreen, text: t('machine.hasScreen') },
        { value: screenKinds.noScreen, text: t('machine.noScreen') },
      ],
    }),
  }
  // The rows keep the order of `keys`.
  return keys.map(key => ({ key, ...rows[key]() }))
}
