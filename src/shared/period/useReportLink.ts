import { h } from 'vue'
import { whyLost, type Answer } from '@/api/operation'
import { asIs, phrase, t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { toast, useLoading } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import { copyText } from '../copyText'

const linkTo = (address: string) => () =>
  h(
    'a',
    { href: address, target: '_blank', rel: 'noopener noreferrer', style: 'display: block; color: var(--accent-ink)' },
    address,
  )

/** Lets the server make a report, and shows its link. `refused` is the message if the server gives no reason. */
export function useReportLink() {
  const onTop = useOnTop()
  const loading = useLoading()

  return async (make: () => Promise<Answer<string>>, refused: string): Promise<void> => {
    const endLoading = loading(undefined, { mask: true })
    const answer = await make()
    endLoading()
    if (!onTop() || answer.lost === 'signed out') return // the user has left the page, or was told to sign in
    if (!answer.ok) return toast(answer.lost ? whyLost(answer) : answer.msg || refused, { duration: 2000 })
    const words = /^https?:/i.test(answer.value)
      ? { content: t('own.exported'), below: linkTo(answer.value) }
      : { content: phrase('tips.copyDownloadUrl', asIs(answer.value)) }
    if (!(await ask({ ...words, confirmText: t('common.copy') }))) return
    await copyText(answer.value)
  }
}
