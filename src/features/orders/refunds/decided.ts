// The refund list reads its orders anew once one of them was decided on, also when the user has left the order by then.
let isStale = false

export const ordersDecided = (): void => void (isStale = true)

/** Whether an order was decided on since this was last asked. */
export function wereDecided(): boolean {
  const were = isStale
  isStale = false
  return were
}
