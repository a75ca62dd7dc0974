import { nextTick, ref } from 'vue'
import { getCaptcha, login } from '@/api/entry'
import { whyLost } from '@/api/operation'
import { agentOpenid } from '@/deployment'
import { t } from '@/language'
import { entries, nav } from '@/navigation/pageStack'
import { homePage } from '@/navigation/firstPages'
import { phone } from '@/platform/phone'
import { accountKey, agent, ownRecord, type SessionRecord } from '@/session/agent'
import { beginSession } from '@/session/beginSession'
import { clearOtherBindings } from '@/session/accountBindings'
import { encrypt, openCipher } from '@/session/cipher'
import { expireSession, clearAccountData } from '@/session/endSession'
import { afterRender } from '@/ui/afterRender'
import { toast } from '@/ui/notice'

/** The server's refusals that the app translates. */
const refusals = {
  验证码错误: 'pages.login.codeError',
  账号或者密码错误: 'pages.login.passwordError',
} as const

export function useSignIn() {
  const username = ref('')
  const password = ref('')
  const avatarUrl = ref('')
  const loading = ref(false)
  const fault = ref<{ at: 'username' | 'password'; text: string }>()

  function askFor(at: 'username' | 'password', text: string) {
    toast(text)
    void nextTick(() => document.querySelector<HTMLInputElement>(`.sign-in [name=${at}]`)?.focus())
  }
  function refuse(at: 'username' | 'password', text: string) {
    fault.value = { at, text }
    askFor(at, text)
  }

  async function signIn() {
    if (loading.value) return
    fault.value = undefined
    if (!username.value) return refuse('username', t('pages.login.pleaseFillInAccount'))
    if (!password.value) return refuse('password', t('pages.login.pleaseFillInPassword'))
    loading.value = true
    const name = username.value.trim()
    const secret = password.value.trim()
    const payload = { agent_openid: agentOpenid, password: secret, username: name }
    const answer = await openCipher().then(
      () => login({ jm: encrypt(JSON.stringify(payload)) }),
      () => undefined,
    )
    if (!answer?.ok) {
      loading.value = false
      const text = refusals[answer?.msg as keyof typeof refusals]
      if (text === 'pages.login.passwordError') return refuse('password', t(text))
      const why = answer ? answer.msg || whyLost(answer) : t('own.request.notLoaded')
      return toast(text ? t(text) : why, { duration: 2000 })
    }

    const record = { ...answer.value, sign_out: 1, username: name, avatarUrl: avatarUrl.value }
    if (record.account_level !== 1 && record.rule_id === 0) {
      expireSession() // an earlier session may still be open
      loading.value = false
      return toast(t('pages.login.noPermissionsSet'))
    }
    clearOtherBindings(record)
    agent.setAgentInfo(record)
    void phone.secrets.write(name, secret)
    await enterApp(record)
    loading.value = false // the page stays if home fails to load
  }

  /** Signs in with the stored password, unless the user has signed out (`sign_out` 0). */
  async function resume() {
    const record = ownRecord()
    avatarUrl.value = record.avatarUrl ?? ''
    if (record.sign_out !== 1) return
    username.value = record.username ?? ''
    const kept = await phone.secrets.read(username.value)
    if (loading.value) return // the user is already signing in
    password.value = kept ?? password.value
    if (password.value) return signIn()
    if (record.token) return enterApp(record) // works as long as the server knows the token
    askFor('password', t('pages.login.pleaseFillInPassword')) // a prompt, not an error
  }

  void afterRender().then(() => getCaptcha('/nomall/wx/captcha').catch(() => undefined)) // the server expects this request
  void resume()
  return { username, password, avatarUrl, loading, fault, signIn }
}

/** Returns to the open pages if their account signs in again. Any other account begins at home. */
function enterApp(record: SessionRecord): Promise<void> {
  const resumes = entries.length > 1 && accountKey(record) === accountKey()
  if (!resumes) clearAccountData()
  beginSession(record)
  return resumes ? nav.uncover() : nav.relaunch(homePage)
}
