import { reactive, ref, shallowRef } from 'vue'
import { changeAgentPwd, setEmailOrPhone } from '@/api/account'
import { isMailAddress } from '@/domain/mailAddress'
import { t } from '@/language'
import { entryPage } from '@/navigation/firstPages'
import { nav } from '@/navigation/pageStack'
import { phone as device } from '@/platform/phone'
import { agent } from '@/session/agent'
import { isOperator } from '@/session/permission'
import { accountBindings } from '@/session/accountBindings'
import { switchAccount } from '@/session/switchAccount'
import { useTypedPassword } from '@/shared/newPassword'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { ask, tell } from '@/ui/overlay/dialog'
import { useWalletEntry } from '../useWalletEntry'

export function signOut() {
  switchAccount()
  void nav.relaunch(entryPage)
}

export function usePersonalCentre() {
  const { phone, isPhoneKnown, read, openWallet } = useWalletEntry()
  const { save } = useSave()

  /** The popup that is open. */
  const entering = ref<'phone' | 'email' | 'password'>()
  const typed = reactive({ phone: '', email: '' })
  const password = useTypedPassword('pages.login.pleaseFillInPassword')
  function close() {
    entering.value = undefined
    typed.phone = ''
    password.clear()
  }

  const binding = () => ({ indicator: 'mask', refused: t('tips.bindError') }) as const

  async function changePhone() {
    const isKnown = phone.value !== undefined
    if (!isKnown && !(await isPhoneKnown())) return
    if (!phone.value) entering.value = 'phone'
    else if (isKnown) await unbindPhone() // if the number was still loading at the tap, the row didn't say "Unbind"
  }
  async function bindPhone() {
    const number = typed.phone
    const { done, unknown } = await save({
      ...binding(),
      checks: () => [!number && t('tips.pleaseFillInPhone')],
      send: () => setEmailOrPhone({ phone: number }),
      done: t('tips.bindSuccess'),
    })
    if (done) phone.value = number
    if (!done && !unknown) return void (typed.phone = '')
    close()
    read()
  }
  async function unbindPhone() {
    const { done, unknown } = await save({
      ...binding(),
      called: phone.value,
      question: t('tips.ifUnBind'),
      danger: true,
      send: () => setEmailOrPhone({ phone: 0 }),
      done: t('tips.unBindSuccess'),
    })
    if (done) phone.value = ''
    if (done || unknown) read()
  }

  const profile = shallowRef(accountBindings.profile.read())
  async function changeProfile() {
    if (profile.value) {
      if (!(await ask({ title: profile.value.nickName, content: t('tips.ifUnBind'), danger: true }))) return
      accountBindings.profile.remove()
      profile.value = undefined
      return toast(t('tips.unBindSuccess'), { icon: 'success' })
    }
    if (!device.accountProfile) return toast(t('tips.notSupportedNow'))
    const given = await device.accountProfile()
    if (!given) return
    accountBindings.profile.write(given)
    profile.value = given
    toast(t('tips.bindSuccess'), { icon: 'success' })
  }

  function enterEmail() {
    typed.email = accountBindings.email.read() ?? ''
    entering.value = 'email'
  }
  async function bindEmail() {
    const email = typed.email.trim()
    const { done, unknown } = await save({
      ...binding(),
      checks: () => [!isMailAddress(email) && t('tips.emailFormatError')],
      send: () => setEmailOrPhone({ email }),
      done: t('tips.bindSuccess'),
    })
    if (done) accountBindings.email.write(email)
    if (done || unknown) close()
  }

  async function changePassword() {
    const { account_id, staff_id } = agent.agent_info
    // A clerk may lack an `account_id`. 0 would change the operator's password.
    const own = Number(account_id) || isOperator() ? { staff_id: account_id } : { ident: 2, staff_id }
    const isChanged = await password.send(
      typed => changeAgentPwd({ ...own, password: typed, password_confirm: typed }),
      { refused: t('tips.changeError') },
    )
    if (!isChanged) return
    close()
    await tell(t('tips.changeSuccessReLogin'))
    signOut() // the session's password is no longer valid
  }

  return {
    phone,
    openWallet,
    entering,
    typed,
    password: password.typed,
    close,
    changePhone,
    bindPhone,
    profile,
    changeProfile,
    enterEmail,
    bindEmail,
    changePassword,
  }
}
