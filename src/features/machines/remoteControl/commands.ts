import { machineFamilies as family } from '@/domain/machineFamilies'
import type { TextKey } from '@/language'
import { givesPieces } from '@/shared/lanes/givenOut'

export interface RemoteEntry {
  name: TextKey
  /** The server's number of the command. Without it the entry opens remote dispensing. */
  type?: number
  /** Stops sales until the machine is started again. */
  stops?: boolean
  offeredTo: (family: number) => boolean
}

const dispenses = (code: number) => givesPieces(code) || code === family.iceCreamType || code === family.juiceType
const hasApp = (code: number) => code !== family.shareCarType

const entries: readonly RemoteEntry[] = [
  { name: 'machine.restartApp', type: 1, offeredTo: hasApp },
  { name: 'machine.restartSystem', type: 2, offeredTo: hasApp },
  { name: 'machine.remoteShipment', offeredTo: dispenses },
  { name: 'machine.pauseUse', type: 8, stops: true, offeredTo: () => true },
]

export const remoteEntries = (code: number): RemoteEntry[] => entries.filter(entry => entry.offeredTo(code))
