import { t, type TextKey } from '@/language'

/** What speaks against a form, as its rules find it: the field, and the key of what is said. */
export interface FormFault<Field extends string> {
  at: Field
  text: TextKey
}
export type FormFaults<Field extends string> = (FormFault<Field> | false | undefined)[]

/** For the `checks` of a save. */
export const checksOf = (faults: FormFaults<string>) =>
  faults.map(fault => fault && { at: fault.at, text: t(fault.text) })
