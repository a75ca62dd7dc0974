import { t, type TextKey } from '@/language'

/** An error in a form: its field, and the key of its message. */
export interface FormFault<Field extends string> {
  at: Field
  text: TextKey
}
export type FormFaults<Field extends string> = (FormFault<Field> | false | undefined)[]

/** Converts errors to the `checks` of a save. */
export const checksOf = (faults: FormFaults<string>) =>
  faults.map(fault => fault && { at: fault.at, text: t(fault.text) })
