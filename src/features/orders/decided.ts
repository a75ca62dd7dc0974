let decisions = 0

export const ordersDecided = (): void => void decisions++

/** Returns a function that tells whether an order was decided on since its last call, even by a page that has closed. */
export function sinceDecided(): () => boolean {
  let known = decisions
  return () => {
    const isOld = known !== decisions
    known = decisions
    return isOld
  }
}
