import { definePicker } from '@/shared/page/definePicker'

const picker = definePicker<{ /** As it is stored. */ text: string }, string>('managementItem_3/editor/editor')

/** Lets the user edit a description; gives it as it is stored, or undefined when he left it as it was. */
export const pickDescription = picker.pick
/** For the page on which it is edited. */
export const useDescription = picker.useGiven
