import { baseUrl } from '@/deployment'
import { t } from '@/language'
import { phone } from '@/platform/phone'
import { toast } from '@/ui/notice'

/** Has the phone open a document of the platform's server; says so when it can't. */
export async function openDocument(path: string, failed = t('tips.loadFail')): Promise<void> {
  if (!(await phone.openLink(baseUrl + path))) toast(failed)
}
