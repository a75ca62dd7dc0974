import { reactive, ref } from 'vue'
import { getAgentMsg } from '@/api/account'
import { checkAgentData, getMerchantInfo } from '@/api/merchant'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { nav, onPageShow, useOnTop } from '@/navigation/pageStack'
import { onSeenAgain } from '@/shared/page/onSeenAgain'
import { toast, useLoading } from '@/ui/notice'
import { isAggregated, isOfSecond, standingOf, unread, walletEntry, type Standing } from './walletEntry'

/** The operator's bound phone number, and the way from the personal centre to his money. Both are read each time it is shown. */
export function useWalletEntry() {
  const standing = reactive<Standing>({ ...unread })
  /** '' when none is bound; undefined until that is known. */
  const phone = ref<string>()
  const isOnTop = useOnTop()
  const nothing = Promise.resolve(false)
  /** What was asked last; each resolves with whether a reply came. */
  let asked = { second: nothing, application: nothing, profile: nothing }
  let latest = 0

  function read() {
    const mine = ++latest
    /** A refusal is a reply, too: what is known stays. */
    async function take<T>(asked: Promise<Answer<T>>, keep: (value: T) => void) {
      const answer = await asked
      if (answer.ok && mine === latest) keep(answer.value)
      return !answer.lost
    }
    asked = {
      second: take(checkAgentData(), record => (standing.second = record)),
      application: take(getMerchantInfo(), record => (standing.hasApplied ||= Object.keys(record).length > 0)),
      profile: take(getAgentMsg(), profile => {
        Object.assign(standing, standingOf(profile))
        phone.value = Number(profile.agent_tel) ? String(profile.agent_tel) : ''
      }),
    }
  }
  onPageShow(read)
  onSeenAgain(read) // he may have registered elsewhere

  /**
   * Whether it is known where he goes. A provider's customer needs that provider's reply alone; everybody else needs all of them,
   * or he might register twice.
   */
  const isWayKnown = () =>
    new Promise<boolean>(resolve => {
      const { second, application, profile } = asked
      void second.then(came => came && isOfSecond(standing) && resolve(true))
      void profile.then(came => came && !isOfSecond(standing) && isAggregated(standing) && resolve(true))
      void Promise.all([second, application, profile]).then(replies => resolve(replies.every(Boolean)))
    })

  const loading = useLoading()
  let isWaiting = false
  /** Waits for what was asked last. Without a reply it says so and asks again; a second tap changes nothing. */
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
    const to = (await waitFor(isWayKnown)) && walletEntry(standing)
    if (to) void nav.open(to.page, to.query)
  }
  return { phone, isPhoneKnown: () => waitFor(() => asked.profile), read, openWallet }
}
