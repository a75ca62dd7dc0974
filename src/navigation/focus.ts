// Who points with keys or listens to the screen goes on where he was, also when what he used has gone.

/** What can take over. A field would bring up the keyboard. */
const controls = 'button, a[href], [tabindex="0"], input:is([type=checkbox], [type=radio])'
const isOpen = (control: Element) =>
  !control.matches(':disabled') &&
  !control.closest('[inert]') &&
  control.getClientRects().length > 0 && // iPhones know `checkVisibility` only since 2024
  getComputedStyle(control).visibility === 'visible'
const hasNone = () => document.activeElement === document.body

/** A control and what it stands in, up to its page or sheet: once it has gone, some of that is still there. */
export function placeInPage(control: Element | null): readonly Element[] {
  const place: Element[] = []
  for (let part = control; part && part !== document.body; part = part.parentElement) {
    place.push(part)
    if (part.matches('.page, .mask')) break
  }
  return place
}

/** Where the last control stood that lost the focus to nothing. */
let left: readonly Element[] = []
/** Where the user is: also at a control that was locked, or has gone, as he pressed it. */
export const presentPlace = (): readonly Element[] =>
  hasNone() && left[0] && !isOpen(left[0]) ? left : placeInPage(document.activeElement)

/** Gives the focus to the control of this place, to the nearest one when it has gone, or else to the heading of the page. */
export function goOnAt(place: readonly Element[]): void {
  const control = place[0]
  const surface = place.at(-1)
  if (!control || !surface?.isConnected || surface.closest('[inert]')) return
  if (control.isConnected && control.matches(':disabled')) return whenDecided(control, surface, () => goOnAt(place))
  const parts = place.slice(0, -1).filter(part => part.isConnected)
  const near = [control, ...parts.flatMap(part => [...part.querySelectorAll(controls)])].find(isOpen)
  ;((near ?? surface.querySelector('h1[tabindex]') ?? surface) as HTMLElement).focus({ preventScroll: true })
}

/** What is locked while its request is on its way opens again, or goes. */
function whenDecided(control: Element, surface: Element, then: () => void) {
  const watcher = new MutationObserver(() => {
    if (hasNone() && control.isConnected && control.matches(':disabled')) return
    watcher.disconnect()
    if (hasNone()) then()
  })
  watcher.observe(surface, { subtree: true, childList: true, attributeFilter: ['disabled'] })
}

/** From now on the focus goes on where its control has gone. */
export function keepFocus(): void {
  addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof Element)) return
    const place = (left = placeInPage(target))
    // Whoever closes a sheet or a page moves the focus by himself, and who taps beside a control wants it to have none.
    requestAnimationFrame(() => setTimeout(() => hasNone() && !isOpen(target) && goOnAt(place)))
  })
}
