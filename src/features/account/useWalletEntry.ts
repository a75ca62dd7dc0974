import { reactive, ref } from 'vue'
import { getAgentMsg } from '@/api/account'
import { checkAgentData, getMerchantInfo } from '@/api/merchant'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { nav, onPageShow, useOnTop } from '@/navigation/pageStack'
import { onSeenAgain } from '@/shared/page/onSeenAgain'
import { loading, toast } from '@/ui/notice'
import { standingOf, unread, walletEntry, type Standing } from './walletEntry'

/** The operator's bound phone number, and the way from the personal centre to his money. Both are read each time it is shown. */
export function useWalletEntry() {
  const standing = reactive<Standing>({ ...unread })
  /** '' when none is bound; undefined until that is known. */
  const phone = ref<string>()
  const isOnTop = useOnTop()
  /** Whether everything that was asked last has got a reply. */
  let replied = Promise.resolve(false)
  let latest = 0

  function read() {
    const mine = ++latest
    /** A refusal is a reply, too: what is known stays. */
    async function take<T>(asked: Promise<Answer<T>>, keep: (value: T) => void) {
      const answer = await asked
      if (answer.ok && mine === latest) keep(answer.value)
      return !answer.lost
    }
    replied = Promise.all([
      take(checkAgentData(), record => (standing.second = record)),
      take(getMerchantInfo(), record => (standing.hasApplied ||= Object.keys(record).length > 0)),
      take(getAgentMsg(), profile => {
        Object.assign(standing, standingOf(profile))
        phone.value = Number(profile.agent_tel) ? String(profile.agent_tel) : ''
      }),
    ]).then(replies => replies.every(Boolean))
  }
  onPageShow(read)
  onSeenAgain(read) // he may have registered elsewhere

  let isWaiting = false
  /** Waits for what was asked last. Without a reply it says so and asks again; a second tap changes nothing. */
  async function isKnown(): Promise<boolean> {
    if (isWaiting) return false
    isWaiting = true
    const endLoading = loading()
    let asked, isReplied
    do isReplied = await (asked = replied)
    while (asked !== replied)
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
    const to = (await isKnown()) && walletEntry(standing)
    if (to) void nav.open(to.page, to.query)
  }
  return { phone, isKnown, read, openWallet }
}
