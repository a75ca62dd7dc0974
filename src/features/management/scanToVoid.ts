import { changeOfflineCard } from '@/api/members'
import { heldBack, whyLost } from '@/api/operation'
import { t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { sayNotSent } from '@/shared/page/useSave'
import { loadingOf } from '@/ui/notice'
import { ask, tell } from '@/ui/overlay/dialog'
import { scanCode } from '@/ui/scanner/scanCode'

/** Makes pick-up codes void, one after another, for as long as the user goes on scanning. */
export async function scanToVoid(): Promise<void> {
  let again = true
  while (again) {
    const code = await scanCode().catch(() => undefined)
    if (!code) return
    const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
    const isHeldBack = heldBack()
    const answer = await changeOfflineCard({ id: code })
    endLoading()
    if (answer.lost) {
      // The code may still give out goods.
      if (answer.lost === 'signed out') sayNotSent()
      else await tell(isHeldBack(answer) ? whyLost(answer) : t('own.request.unknownIn', [t('menu.offlineCoupon')]))
      return
    }
    again = await ask(
      answer.ok
        ? { content: t('tips.orderScanSuccess'), confirmText: t('common.continue') }
        : { content: t('tips.scanQrCodeError'), confirmText: t('common.scanAgain') },
    )
  }
}
