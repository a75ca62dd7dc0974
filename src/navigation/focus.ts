// Keeps the focus in place for keyboards and screen readers, even if the focused control disappears.

/** Controls that may get the focus of a removed one. Not text fields, which would open the on-screen keyboard. */
const controls = 'button, a[href], [tabindex="0"], input:is([type=checkbox], [type=radio])'
const isFocusable = (control: Element) =>
  !control.matches(':disabled') &&
  !control.closest('[inert]') &&
  control.getClientRects().length > 0 && // iPhones know `checkVisibility` only since 2024
  getComputedStyle(control).visibility === 'visible'
const isFocusLost = () => document.activeElement === document.body

/** A control and its ancestors, up to its page or sheet. Some of them remain if the control is removed. */
export function placeInPage(control: Element | null): readonly Element[] {
  const place: Element[] = []
  for (let part = control; part && part !== document.body; part = part.parentElement) {
    place.push(part)
    if (part.matches('.page, .mask')) break
  }
  return place
}

/** The last control that lost the focus while no other got it, with its ancestors. */
let lastFocused: readonly Element[] = []
/** The focused control with its ancestors, even if pressing it has disabled or removed it. */
export const focusedPlace = (): readonly Element[] =>
  isFocusLost() && lastFocused[0] && !isFocusable(lastFocused[0]) ? lastFocused : placeInPage(document.activeElement)

/** Focuses the control that `place` begins with. If that has gone, focuses one nearby or the heading. */
export function restoreFocus(place: readonly Element[]): void {
  const control = place[0]
  const surface = place.at(-1)
  if (!control || !surface?.isConnected || surface.closest('[inert]')) return
  if (control.isConnected && control.matches(':disabled'))
    return whenEnabledOrRemoved(control, surface, () => restoreFocus(place))
  const parts = place.slice(0, -1).filter(part => part.isConnected)
  const near = [control, ...parts.flatMap(part => [...part.querySelectorAll(controls)])].find(isFocusable)
  ;((near ?? surface.querySelector('h1[tabindex]') ?? surface) as HTMLElement).focus({ preventScroll: true })
}

/** Controls are disabled during their requests. Doesn't call `then` if another control gets the focus meanwhile. */
function whenEnabledOrRemoved(control: Element, surface: Element, then: () => void) {
  const watcher = new MutationObserver(() => {
    if (isFocusLost() && control.isConnected && control.matches(':disabled')) return
    watcher.disconnect()
    if (isFocusLost()) then()
  })
  watcher.observe(surface, { subtree: true, childList: true, attributeFilter: ['disabled'] })
}

/** Moves the focus to a control nearby whenever the focused one disappears. */
export function keepFocus(): void {
  addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof Element)) return
    const place = (lastFocused = placeInPage(target))
    // Waits, since a closing sheet or page moves the focus itself. If `target` is still focusable, the user has tapped beside it.
    requestAnimationFrame(() => setTimeout(() => isFocusLost() && !isFocusable(target) && restoreFocus(place)))
  })
}
