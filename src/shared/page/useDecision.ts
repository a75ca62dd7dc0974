import { onPageShow, useIsOpen } from '@/navigation/pageStack'
import { useSave, type Saving } from './useSave'

type Decision = Omit<Saving<void>, 'send'> & {
  send: Exclude<Saving<void>['send'], readonly unknown[]>
  /** Says what became of it by itself: what holds by then is read once this has ended. */
  tell?: () => Promise<unknown>
}

/**
 * Decides about money, once at a time, while nothing can be touched. `read` asks for what the decision is made on: each time the
 * page is shown, and whatever became of a decision, since somebody else may have decided, or it got through without a reply.
 * `about` and `may` are those of `useSave`.
 */
export function useDecision({
  read,
  sent = () => undefined,
  ...whose
}: NonNullable<Parameters<typeof useSave>[0]> & {
  read: () => unknown
  /** Hears that a decision was sent, whether or not a reply came. */
  sent?: () => void
}) {
  const { save, busy, maySave } = useSave(whose)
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
