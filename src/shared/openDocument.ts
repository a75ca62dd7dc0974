import { baseUrl } from '@/deployment'
import { t } from '@/language'
import { phone } from '@/platform/phone'
import { toast } from '@/ui/notice'

/** Opens a document of the platform's server on the phone. Tells the user if that fails. */
export async function openDocument(path: string, failed = t('tips.loadFail')): Promise<void> {
  if (!(await phone.openLink(baseUrl + path))) toast(failed)
}
