import { useIsOpen } from '@/navigation/pageStack'
import { useSave, type Saving } from '@/shared/page/useSave'

/**
 * Decides about the money of an order, once at a time, while nothing can be touched. Whatever came of it, a page that stays
 * reads the order anew: somebody else may have decided, or it got through without a reply.
 */
export function useDecision(read: () => unknown, sent: () => void = () => undefined) {
  const { save, busy } = useSave()
  const isOpen = useIsOpen()

  async function decide({ send, ...saving }: Saving<void>) {
    let isSent = false
    const { done } = await save({
      indicator: 'mask',
      ...saving,
      async send() {
        const answer = await send()
        isSent = true
        sent()
        return answer
      },
    })
    const goesBack = done && saving.backAfter !== undefined
    if (isSent && !goesBack && isOpen()) read()
  }
  return { busy, decide }
}
