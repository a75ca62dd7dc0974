import { computed, watch } from 'vue'
import { t } from '@/language'
import { isOperator } from '@/session/permission'
import type { EditedRecord } from '../page/useEditedRecord'
import { useEditor } from '../page/useEditor'
import type { SavedForm } from '../page/useForm'
import { useSave, type Saving } from '../page/useSave'

type TypedForm = SavedForm & { values: object }

/**
 * An operator's registration with a payment provider is one thing, whichever form sends it: two at a time would leave the last to
 * arrive. Where his money goes is no business of his staff.
 */
const whose = { about: ['registration'], may: isOperator }

/** What is said of a field of the form goes when it changes. */
function clearChanged({ values }: TypedForm, faults: ReturnType<typeof useSave>['faults']) {
  watch(
    (): Record<string, unknown> => ({ ...values }),
    (now, before) => {
      for (const at of Object.keys(faults)) if (now[at] !== before[at]) faults[at] = undefined
    },
  )
}

/** Sends a registration. Its pages show nothing of what the server has: without a reply, the wallet leads to that. */
export function useRegistration(form?: TypedForm) {
  const saving = useSave({ form, ...whose })
  if (form) clearChanged(form, saving.faults)
  const save = <T>(registration: Saving<T>) =>
    saving.save({ unknown: t('own.request.unknownIn', [t('pages.personal.myWallet')]), ...registration })
  return { ...saving, save }
}

/** The same for one that the page reads: what was changed on another phone stands. */
export function useReadRegistration<T, Fields>(record: EditedRecord<T, Fields> & { form: TypedForm }) {
  const { foot, busy, ...editor } = useEditor({ ...record, ...whose })
  clearChanged(record.form, editor.faults)
  return { ...editor, foot: computed(() => ({ ...foot.value, disabled: busy.value })) }
}
