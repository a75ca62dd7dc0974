let decisions = 0

export const ordersDecided = (): void => void decisions++

/** Tells a list whether an order was decided on since it last asked, also by a decision that outlived its page. */
export function sinceDecided(): () => boolean {
  let known = decisions
  return () => {
    const isOld = known !== decisions
    known = decisions
    return isOld
  }
}
