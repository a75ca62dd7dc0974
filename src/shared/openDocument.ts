import { baseUrl } from '@/deployment'
import { t } from '@/language'
import { phone } from '@/platform/phone'
import { toast } from '@/ui/notice'

/** Opens a document from the platform's server in the system browser. */
export async function openDocument(path: string, failed = t('tips.loadFail')): Promise<void> {
  if (!(await phone.openLink(baseUrl + path))) toast(failed)
}
