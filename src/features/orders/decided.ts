let decisions = 0

/** Call after a decision on an order, such as a refund: lists of orders then reload. */
export const reportDecision = (): void => void decisions++

/** Returns a function that tells whether any order was decided on since its last call. */
export function trackDecisions(): () => boolean {
  let known = decisions
  return () => {
    const isOld = known !== decisions
    known = decisions
    return isOld
  }
}
