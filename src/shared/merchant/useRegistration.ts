import { computed, watch } from 'vue'
import { t } from '@/language'
import { isOperator } from '@/session/permission'
import { useEditor, type EditedRecord } from '../page/useEditor'
import type { SavedForm } from '../page/useForm'
import { useSave, type Saving } from '../page/useSave'

type TypedForm = SavedForm & { values: object }

/** All forms change the same registration with a payment provider, so only one change may be in flight. */
const registrationOptions = { record: ['registration'], may: isOperator }

/** An error disappears when its field changes. */
function clearChanged({ values }: TypedForm, faults: ReturnType<typeof useSave>['faults']) {
  watch(
    (): Record<string, unknown> => ({ ...values }),
    (now, before) => {
      for (const at of Object.keys(faults)) if (now[at] !== before[at]) faults[at] = undefined
    },
  )
}

/** Sends a registration. After a lost reply, only the wallet shows whether the registration has arrived. */
export function useRegistration(form?: TypedForm) {
  const saving = useSave({ form, ...registrationOptions })
  if (form) clearChanged(form, saving.faults)
  const save = <T>(registration: Saving<T>) =>
    saving.save({ unknown: t('own.request.unknownIn', [t('pages.personal.myWallet')]), ...registration })
  return { ...saving, save }
}

/** Edits a registration that the page loads. */
export function useReadRegistration<T, Fields>(record: EditedRecord<T, Fields> & { form: TypedForm }) {
  const { foot, busy, ...editor } = useEditor({ ...record, ...registrationOptions })
  clearChanged(record.form, editor.faults)
  return { ...editor, foot: computed(() => ({ ...foot.value, disabled: busy.value })) }
}
