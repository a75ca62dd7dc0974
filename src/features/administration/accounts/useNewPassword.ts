import { computed, reactive, ref, shallowRef } from 'vue'
import { changeAccountPassword, type SubAccountRecord } from '@/api/administration'
import { labelled, t } from '@/language'
import { passwordChecks } from '@/shared/newPassword'
import { useSave } from '@/shared/page/useSave'
import { nameOf } from './accountRows'

/** Gives an account another password. Whatever became of it, the next one is typed from the start: nobody sees what stands there. */
export function useNewPassword() {
  const account = shallowRef<SubAccountRecord>()
  const show = ref(false)
  const typed = reactive({ password: '', repeated: '' })
  const clear = () => Object.assign(typed, { password: '', repeated: '' })

  function change(next: SubAccountRecord) {
    account.value = next
    show.value = true
  }
  function cancel() {
    show.value = false
    clear()
  }

  const { save } = useSave()
  async function confirm() {
    const { password, repeated } = typed
    const faults = passwordChecks(typed, 'pages.login.pleaseFillInNewPassword')
    await save({
      checks: () => faults,
      question: t('tips.ifChangePassword'),
      indicator: 'mask',
      send() {
        show.value = false
        return changeAccountPassword({ id: account.value!.id, password1: password, password2: repeated })
      },
      done: t('tips.operateSuccess'),
      unknown: t('own.request.unknownPassword'),
    })
    if (!faults.some(Boolean)) clear()
  }

  /** Whose it is stands above the fields. */
  const title = computed(() => (account.value ? labelled('pages.login.changePassword', nameOf(account.value)) : ''))
  return { typed, show, title, change, cancel, confirm }
}
