import { scanBindMachine } from '@/api/machines'
import { heldBack, whyLost } from '@/api/operation'
import { t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { tell } from '@/ui/overlay/dialog'
import { loadingOf, toast } from '@/ui/notice'
import { scanCode } from '@/ui/scanner/scanCode'

/** Reads a machine's code and binds the machine to the operator. Says what went wrong; resolves with whether it is bound. */
export async function scanToBind(): Promise<boolean> {
  let code: string | undefined
  try {
    code = await scanCode()
  } catch {
    toast(t('tips.scanQrCodeError'), { duration: 2000 })
  }
  if (!code) return false
  const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
  const isHeldBack = heldBack()
  const answer = await scanBindMachine({ agent_id: agent.agent_info.agent_id, code })
  endLoading()
  // Without a reply it may be bound all the same.
  const unknown = () => (isHeldBack(answer) ? whyLost(answer) : t('own.request.unknownIn', [t('menu.equipmentList')]))
  if (!answer.ok && answer.lost !== 'signed out') await tell(answer.lost ? unknown() : t('tips.machineIDError'))
  return answer.ok
}
