import type { Id } from '@/api/records'
import { definePicker } from '../page/definePicker'
import type { Machine } from './machineLookups'

interface Given {
  chosen?: readonly Id[]
  /** The largest number of machines that can be picked. By default there is no limit. */
  limit?: number
  /** Only machines of these families. */
  families?: readonly number[]
}

const picker = definePicker<Given, readonly Machine[]>('managementItem_12/salesPromotionAdd/salesSelectEquip')

/** Lets the user pick machines of the account; resolves with at least one, or undefined. */
export const pickMachines = picker.pick
/** For the picker's page. */
export const useMachinePick = picker.useGiven
