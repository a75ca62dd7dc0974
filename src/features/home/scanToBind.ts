import { scanBindMachine } from '@/api/machines'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { tell } from '@/ui/dialog'
import { toast } from '@/ui/notice'
import { scanCode } from '@/ui/scanner/scanCode'

/** Reads a machine's code and binds the machine to the operator. */
export async function scanToBind(): Promise<void> {
  let code: string | undefined
  try {
    code = await scanCode()
  } catch {
    return toast(t('tips.scanQrCodeError'), { duration: 2000 })
  }
  if (!code) return
  const answer = await scanBindMachine({ agent_id: agent.agent_info.agent_id, code })
  if (answer.lost) return
  await tell(t(answer.ok ? 'tips.bindMachineSuccess' : 'tips.machineIDError'))
}
