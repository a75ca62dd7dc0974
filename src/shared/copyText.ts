import { t } from '@/language'
import { phone } from '@/platform/phone'
import { toast } from '@/ui/notice'

/** Puts a text on the clipboard and says whether that worked: a browser says nothing by itself. */
export async function copyText(text: string): Promise<void> {
  const copied = await phone.copy(text)
  toast(t(copied ? 'tips.copySuccess' : 'tips.operateError'), { icon: copied ? 'success' : 'error' })
}
