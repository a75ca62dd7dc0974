import { machineFamilies as family } from '@/domain/machineFamilies'
import type { TextKey } from '@/language'

export interface RemoteEntry {
  name: TextKey
  /** The server's number of the command. Without it the entry opens remote dispensing. */
  type?: number
  /** Stops sales until the machine is started again. */
  stops?: boolean
  offeredTo: (family: number) => boolean
}

const dispensing: readonly number[] = [
  family.saleType,
  family.freshType,
  family.iceCreamType,
  family.juiceType,
  family.pizzaType,
  family.frenchFriesType,
  family.hamburgerType,
  family.frenchFriesSodaWaterType,
]
const hasApp = (code: number) => code !== family.shareCarType

const entries: readonly RemoteEntry[] = [
  { name: 'machine.restartApp', type: 1, offeredTo: hasApp },
  { name: 'machine.restartSystem', type: 2, offeredTo: hasApp },
  { name: 'machine.remoteShipment', offeredTo: code => dispensing.includes(code) },
  { name: 'machine.pauseUse', type: 8, stops: true, offeredTo: () => true },
]

export const remoteEntries = (code: number): RemoteEntry[] => entries.filter(entry => entry.offeredTo(code))
