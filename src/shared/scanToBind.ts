import { scanBindMachine } from '@/api/machines'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { tell } from '@/ui/overlay/dialog'
import { toast } from '@/ui/notice'
import { scanCode } from '@/ui/scanner/scanCode'
import { sendScanned } from './sendScanned'

/** Scans a machine's code and binds the machine to the operator. Reports errors; resolves with whether it is bound. */
export async function scanToBind(): Promise<boolean> {
  let code: string | undefined
  try {
    code = await scanCode()
  } catch {
    toast(t('tips.scanQrCodeError'), { duration: 2000 })
  }
  if (!code) return false
  const machine = { agent_id: agent.agent_info.agent_id, code }
  const answer = await sendScanned(() => scanBindMachine(machine), 'menu.equipmentList')
  if (!answer.ok && !answer.lost) await tell(t('tips.machineIDError'))
  return answer.ok
}
