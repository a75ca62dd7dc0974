import { inject, onBeforeUnmount, onMounted, type InjectionKey, type ShallowRef } from 'vue'
import { asIs, phrase } from '@/language'
import { entryKey, type Entry } from '@/navigation/pageStack'
import { afterTap } from '../overlay/lastTap'

const fieldsOf = new WeakMap<Entry, Set<HTMLInputElement>>()
/**
 * The number fields of this page. `useSave` first calls their `checkValidity`. On the `invalid` event of a field, its error shows
 * again, and a closed section or tab around it opens.
 */
export function usePageFields(): Set<HTMLInputElement> {
  const page = inject(entryKey, undefined)
  const fields = (page && fieldsOf.get(page)) ?? new Set()
  if (page) fieldsOf.set(page, fields)
  return fields
}

/** Whether every field of a form is valid. Focuses the first that isn't. */
export function focusInvalid(form: HTMLFormElement): boolean {
  const holds = form.checkValidity()
  if (!holds) form.querySelector<HTMLElement>('input:invalid')!.focus()
  return holds
}

/** What a form row provides to its fields. An empty `text` removes the error. */
export const formRow: InjectionKey<{
  title: () => string
  showFault: (text: string, field: HTMLInputElement | null) => void
}> = Symbol('form row')

/**
 * Returns a function that marks a number field as valid or invalid. An invalid one shows `words` or the default error, and prevents
 * saving.
 */
export function useNumberFault(
  field: Readonly<ShallowRef<HTMLInputElement | null>>,
  label: () => string | undefined,
  words: () => string | undefined = () => undefined,
): (isValid: boolean) => void {
  const fields = usePageFields()
  const row = inject(formRow, undefined)
  onMounted(() => {
    fields.add(field.value!)
    field.value!.addEventListener('invalid', () => row?.showFault(field.value!.validationMessage, field.value!))
  })
  onBeforeUnmount(() => fields.delete(field.value!))

  return isValid => {
    if (!field.value || (isValid && field.value.validity.valid)) return
    const what = label() || row?.title() || field.value.value // "Price is not a number", "1.2.3 is not a number"
    const fault = isValid ? '' : (words() ?? phrase(asIs(what), 'pages.goods.isNotNumber'))
    field.value.setCustomValidity(fault)
    field.value.ariaInvalid = isValid ? null : 'true'
    if (isValid) return row?.showFault('', field.value)
    // Waits for the end of the tap that has left the field, since the error moves the page under the finger.
    afterTap(() => field.value?.validationMessage && row?.showFault(field.value.validationMessage, field.value))
  }
}
