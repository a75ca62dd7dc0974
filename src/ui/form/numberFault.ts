import { inject, onBeforeUnmount, onMounted, type InjectionKey, type ShallowRef } from 'vue'
import { asIs, phrase } from '@/language'
import { entryKey, type Entry } from '@/navigation/pageStack'
import { afterTap } from '../overlay/lastTap'

const fieldsOf = new WeakMap<Entry, Set<HTMLInputElement>>()
/**
 * The fields of this page that can hold what is no number. `useSave` asks them by the browser's `checkValidity`, on which they say
 * it again; whatever hides them hears the `invalid` event and opens.
 */
export function usePageFields(): Set<HTMLInputElement> {
  const page = inject(entryKey, undefined)
  const fields = (page && fieldsOf.get(page)) ?? new Set()
  if (page) fieldsOf.set(page, fields)
  return fields
}

/** Whether each field of a form holds what it can hold; the first one that doesn't gets the focus. */
export function formHolds(form: HTMLFormElement): boolean {
  const holds = form.checkValidity()
  if (!holds) form.querySelector<HTMLElement>('input:invalid')!.focus()
  return holds
}

/** For the fields of a form row: what they are called, and the place where something can be said about them. */
export const formRow: InjectionKey<{
  title: () => string
  say: (text: string, field: HTMLInputElement | null) => void
}> = Symbol('form row')

/** The way for a field to say whether it holds a number: at its row, and to whoever wants to save the page. */
export function useNumberFault(
  field: Readonly<ShallowRef<HTMLInputElement | null>>,
  label: () => string | undefined,
  words: () => string | undefined = () => undefined,
): (isNumber: boolean) => void {
  const fields = usePageFields()
  const row = inject(formRow, undefined)
  onMounted(() => {
    fields.add(field.value!)
    field.value!.addEventListener('invalid', () => row?.say(field.value!.validationMessage, field.value!))
  })
  onBeforeUnmount(() => fields.delete(field.value!))

  return isNumber => {
    if (!field.value || (isNumber && field.value.validity.valid)) return
    const what = label() || row?.title() || field.value.value // "Price is not a number", "1.2.3 is not a number"
    const fault = isNumber ? '' : (words() ?? phrase(asIs(what), 'pages.goods.isNotNumber'))
    field.value.setCustomValidity(fault)
    field.value.ariaInvalid = isNumber ? null : 'true'
    if (isNumber) return row?.say('', field.value)
    // A press elsewhere leaves the field, too, and what shows here moves the page.
    afterTap(() => field.value?.validationMessage && row?.say(field.value.validationMessage, field.value))
  }
}
