import type { MachineRecord } from '@/api/machines'
import { listed, t } from '@/language'

/** The names of up to three machines. If there are more, only their number. */
export const machinesInWords = (machines: readonly Pick<MachineRecord, 'machine_title'>[]): string =>
  machines.length > 3
    ? t('own.counted.machines', [machines.length])
    : listed(machines.map(({ machine_title }) => machine_title))
