import { whyLost, type Answer } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { entries } from '@/navigation/pageStack'
import { sayNotSent } from '@/shared/page/useSave'
import { loadingOf } from '@/ui/notice'
import { tell } from '@/ui/overlay/dialog'

/** Sends a scanned code. If no reply comes, the server may have accepted it, so the user is told to check the page `seenOn`. */
export async function sendScanned<T>(send: () => Promise<Answer<T>>, seenOn: TextKey): Promise<Answer<T>> {
  const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
  const answer = await send()
  endLoading()
  if (answer.lost === 'signed out') sayNotSent()
  else if (answer.lost)
    await tell(answer.lost === 'aborted' ? whyLost(answer) : t('own.request.unknownIn', [t(seenOn)]))
  return answer
}
