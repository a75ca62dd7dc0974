import type { Id } from '@/api/records'
import { definePicker } from '../page/definePicker'
import type { Machine } from './machineOwners'

interface Given {
  /** The machines that are chosen already. */
  chosen?: readonly Id[]
  /** The most that may be chosen; without it there is no limit. */
  limit?: number
  /** Only machines of these families. */
  families?: readonly number[]
}

const picker = definePicker<Given, readonly Machine[]>('managementItem_12/salesPromotionAdd/salesSelectEquip')

/** Lets the user choose machines of the account; gives them, at least one, or undefined. */
export const pickMachines = picker.pick
/** For the page on which they are chosen. */
export const useMachinePick = picker.useGiven
