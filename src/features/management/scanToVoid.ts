/*
 * Repeats a cycle of scanning, sending and asking, in which the user's answer decides whether
 * there is another round.
 */
import { changeOfflineCard } from '@/api/members'
import { t } from '@/language'
import { sendScanned } from '@/shared/sendScanned'
import { ask } from '@/ui/overlay/dialog'
import { scanCode } from '@/ui/scanner/scanCode'

/** Voids pick-up codes one after another, until the user stops scanning. */
export async function scanToVoid(): Promise<void> {
  let again = true
  while (again) {
    // A scan that fails counts as one that was cancelled, and both end the loop without a message.
    const code = await scanCode().catch(() => undefined)
    if (!code) return
    const answer = await sendScanned(() => changeOfflineCard({ id: code }), 'menu.offlineCoupon')
    // With an unknown outcome, no further scan is offered.
    if (answer.lost) return
    again = await ask(
      answer.ok
        ? { content: t('tips.orderScanSuccess'), confirmText: t('common.continue') }
        : { content: t('tips.scanQrCodeError'), confirmText: t('common.scanAgain') },
    )
  }
}
