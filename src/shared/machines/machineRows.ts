import { screenKinds } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { agent } from '@/session/agent'
import type { OptionRow } from '@/ui/filter/filterRows'
import { familyOptions, modelOptions } from './kinds'
import { clerkName, type Machine, type Owners } from './machineOwners'

/** The rows by which machines are filtered. */
export type MachineRowKey = 'state' | 'machine' | 'place' | 'group' | 'clerk' | 'family' | 'screen'

interface MachineRowsOptions {
  machines: readonly Machine[]
  owners: Owners
  /** Machines are listed by their codes alone. */
  codesOnly?: boolean | undefined
}

/** The chosen rows of the machine filter, in their order. */
export function machineRows(
  keys: readonly MachineRowKey[],
  { machines, owners: { places, groups, clerks }, codesOnly }: MachineRowsOptions,
): OptionRow[] {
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
      options: machines.map(({ machine_id, machine_code, machine_title }) => ({
        value: machine_id,
        text: codesOnly ? machine_code : `${machine_code} (${machine_title})`,
      })),
    }),
    place: () => ({
      title: t('pages.machine.place'),
      options: places.map(place => ({ value: place.place_id, text: place.place_title })),
    }),
    group: () => ({
      title: t('components.select.deviceGroup'),
      options: groups.map(group => ({ value: group.group_id, text: group.group_title })),
    }),
    clerk: () => ({
      title: t('pages.replenish.replenishmentClerk'),
      options: sameId(agent.agent_info.identity, 1)
        ? clerks.map(clerk => ({ value: clerk.staff_id, text: clerkName(clerk) }))
        : [],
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
  return keys.map(key => ({ key, ...rows[key]() }))
}
