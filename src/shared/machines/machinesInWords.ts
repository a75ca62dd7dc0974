import type { MachineRecord } from '@/api/machines'
import { listed, t } from '@/language'

/** Names up to three machines, and counts more. */
export const machinesInWords = (machines: readonly Pick<MachineRecord, 'machine_title'>[]): string =>
  machines.length > 3
    ? t('own.counted.machines', [machines.length])
    : listed(machines.map(({ machine_title }) => machine_title))
