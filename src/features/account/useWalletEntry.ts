import { reactive, ref } from 'vue'
import { getAgentMsg } from '@/api/account'
import { checkAgentData, getMerchantInfo } from '@/api/merchant'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { nav, onPageShow, useOnTop } from '@/navigation/pageStack'
import { onSeenAgain } from '@/shared/page/onSeenAgain'
import { toast, useLoading } from '@/ui/notice'
import {
  isAggregated,
  usesSecondProvider,
  registrationStatusOf,
  unknownStatus,
  walletEntry,
  type RegistrationStatus,
} from './walletEntry'

/** The operator's bound phone number, and the page that "My wallet" opens for him. Both reload on each visit. */
export function useWalletEntry() {
  const standing = reactive<RegistrationStatus>({ ...unknownStatus })
  /** Empty if none is bound, undefined until it has loaded. */
  const phone = ref<string>()
  const isOnTop = useOnTop()
  const nothing = Promise.resolve(false)
  /** The latest requests. Each resolves to true if the server replied, even with a refusal. */
  let asked = { second: nothing, application: nothing, profile: nothing }

  function read() {
    async function take<T>(request: Promise<Answer<T>>, keep: (value: T) => void): Promise<boolean> {
      const answer = await request
      if (answer.ok && asked === mine) keep(answer.value)
      return !answer.lost
    }
    const mine = {
      second: take(checkAgentData(), record => (standing.second = record)),
      application: take(getMerchantInfo(), record => (standing.hasApplied ||= Object.keys(record).length > 0)),
      profile: take(getAgentMsg(), profile => {
        Object.assign(standing, registrationStatusOf(profile))
        phone.value = Number(profile.agent_tel) ? String(profile.agent_tel) : ''
      }),
    }
    asked = mine
  }
  onPageShow(read)
  onSeenAgain(read) // the operator may have registered in another app

  /**
   * Resolves with whether the page to open is known. One reply is enough if it names the operator's provider. Otherwise all three
   * are needed, or he might register twice.
   */
  const isTargetKnown = () =>
    new Promise<boolean>(resolve => {
      const { second, application, profile } = asked
      void second.then(came => came && usesSecondProvider(standing) && resolve(true))
      void profile.then(came => came && !usesSecondProvider(standing) && isAggregated(standing) && resolve(true))
      void Promise.all([second, application, profile]).then(replies => resolve(replies.every(Boolean)))
    })

  const loading = useLoading()
  let isWaiting = false
  /** Waits for the latest requests. If a reply is missing, tells the user and reloads. Ignores a second tap. */
  async function waitFor(reply: () => Promise<boolean>): Promise<boolean> {
    if (isWaiting) return false
    isWaiting = true
    const endLoading = loading()
    let waited, isReplied
    do {
      waited = asked
      isReplied = await reply()
    } while (waited !== asked)
    endLoading()
    isWaiting = false
    if (!isOnTop()) return false
    if (!isReplied) {
      toast(t('tips.loadFail'))
      read()
    }
    return isReplied
  }
  async function openWallet() {
    const to = (await waitFor(isTargetKnown)) && walletEntry(standing)
    if (to) void nav.open(to.page, to.query)
  }
  return { phone, isPhoneKnown: () => waitFor(() => asked.profile), read, openWallet }
}
