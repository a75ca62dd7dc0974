import type { Id } from '@/api/records'
import { definePicker } from '../page/definePicker'
import type { Machine } from './machineLookups'

interface Given {
  chosen?: readonly Id[]
  /** The most machines that can be picked. */
  limit?: number
  /** Only machines of these families. */
  families?: readonly number[]
  /** Whether the user may deselect all machines. */
  mayBeNone?: () => boolean
}

const picker = definePicker<Given, readonly Machine[]>('managementItem_12/salesPromotionAdd/salesSelectEquip')

/** Lets the user pick some of the account's machines. Undefined if he goes back. */
export const pickMachines = picker.pick
/** For the picker's page. */
export const useMachinePick = picker.useGiven
