import { onPageShow, useIsOpen } from '@/navigation/pageStack'
import type { Send } from './saving'
import { useSave, type Saving } from './useSave'

type Decision = Omit<Saving<void>, 'send'> & {
  send: Send<void>
  /** Shows the page's own message about the outcome, before the data is reloaded. */
  tell?: () => Promise<unknown>
}

/**
 * Sends decisions about money, one at a time, and blocks the page meanwhile. `read` loads the data for them, whenever the page is
 * shown and after each decision: a colleague may have decided, or a reply may have been lost.
 */
export function useDecision({
  read,
  sent = () => undefined,
  ...saver
}: NonNullable<Parameters<typeof useSave>[0]> & {
  read: () => unknown
  /** Runs after each decision that was sent, even if the reply was lost. */
  sent?: () => void
}) {
  const { save, busy, maySave } = useSave(saver)
  const isOpen = useIsOpen()
  onPageShow(() => void read())

  async function decide({ send, tell, ...saving }: Decision) {
    let isSent = false
    const { done } = await save({
      indicator: 'mask',
      moves: true,
      ...saving,
      async send() {
        const answer = await send()
        isSent = true
        sent()
        return answer
      },
    })
    if (isSent) await tell?.()
    const goesBack = done && saving.backAfter !== undefined
    if (isSent && !goesBack && isOpen()) read()
  }
  return { busy, maySave, decide }
}
