import { definePicker } from '@/shared/page/definePicker'

const picker = definePicker<{ text: string }, string>('managementItem_3/editor/editor')

/** Lets the user edit a description. Undefined if he goes back without saving. */
export const pickDescription = picker.pick
export const useDescription = picker.useGiven
