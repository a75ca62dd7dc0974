/*
 * Runs the popup for an account's new password. `change` has to come first, because `confirm`
 * takes the id and the name from the account it stores; `cancel` hides the popup and clears what
 * was typed.
 */
import { computed, ref, shallowRef } from 'vue'
import { changeAccountPassword, type SubAccountRecord } from '@/api/administration'
import { labelled, t } from '@/language'
import { useTypedPassword } from '@/shared/newPassword'
import { nameOf } from './accountRows'

export function useNewPassword() {
  const account = shallowRef<SubAccountRecord>()
  const show = ref(false)
  const { typed, clear, send } = useTypedPassword('pages.login.pleaseFillInNewPassword')

  function change(next: SubAccountRecord) {
    account.value = next
    show.value = true
  }
  function cancel() {
    show.value = false
    clear()
  }

  const confirm = () =>
    send(
      password => {
        // Hides the popup as the request starts, before its result is known, so a refusal appears
        // without it.
        show.value = false
        return changeAccountPassword({ id: account.value!.id, password1: password, password2: password })
      },
      { called: nameOf(account.value!), rows: [account.value!.id], done: t('tips.operateSuccess') },
    )

  const title = computed(() => (account.value ? labelled('pages.login.changePassword', nameOf(account.value)) : ''))
  return { typed, show, title, change, cancel, confirm }
}
