import { t } from '@/language'
import { phone } from '@/platform/phone'
import { toast } from '@/ui/notice'

/** Copies a text to the clipboard, and tells the user whether that worked. */
export async function copyText(text: string): Promise<void> {
  const copied = await phone.copy(text)
  toast(t(copied ? 'tips.copySuccess' : 'tips.operateError'), { icon: copied ? 'success' : 'error' })
}
