// Support for mouse and keyboard: scrolls from anywhere, lets users select the text of buttons, and ignores accidental drags.
import { isMasked } from './notice'
import { scrollBehavior } from './units'

const scrolls = (part: Element) =>
  part.scrollHeight > part.clientHeight && /auto|scroll/.test(getComputedStyle(part).overflowY)
/** Whether the browser itself can scroll `part` or an ancestor. */
function isInScrolled(part: Element | null): boolean {
  return part !== null && (scrolls(part) || isInScrolled(part.parentElement))
}
/** The largest scrollable part of the page or overlay. Skips pickers' wheels, which select when they scroll. */
function mainPart(): Element | undefined {
  const open = [...document.querySelectorAll('.page, .mask')].findLast(surface => !surface.closest('[inert]'))
  const parts = open ? [open, ...open.querySelectorAll(':not([role=listbox], textarea)')].filter(scrolls) : []
  const size = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight
  return parts.reduce<Element | undefined>((most, part) => (most && size(most) >= size(part) ? most : part), undefined)
}

/** The distance that is left to scroll, in px. */
let left = 0
let frame = 0
function scroll(part: Element, by: number) {
  if (scrollBehavior() === 'instant') return part.scrollBy({ top: by, behavior: 'instant' })
  left += by
  cancelAnimationFrame(frame)
  const step = () => {
    const now = Math.sign(left) * Math.ceil(Math.abs(left) / 4)
    part.scrollBy({ top: now, behavior: 'instant' })
    left = Math.abs(left) > 1 ? left - now : 0
    if (left) frame = requestAnimationFrame(step)
  }
  frame = requestAnimationFrame(step)
}

addEventListener(
  'wheel',
  ({ target, deltaY, ctrlKey, defaultPrevented }) => {
    if (!deltaY || ctrlKey || defaultPrevented || isMasked.value || isInScrolled(target as Element)) return
    const part = mainPart()
    if (part) scroll(part, deltaY)
  },
  { passive: true },
)

/** How far each key scrolls, in px. `scroll` adds this to `left`, so "Home" and "End" subtract `left`. */
const keys: Partial<Record<string, (part: Element) => number>> = {
  PageDown: part => part.clientHeight * 0.8,
  PageUp: part => part.clientHeight * -0.8,
  ' ': part => part.clientHeight * 0.8,
  ArrowDown: () => 40,
  ArrowUp: () => -40,
  Home: part => -part.scrollTop - left,
  End: part => part.scrollHeight - part.clientHeight - part.scrollTop - left,
}
addEventListener('keydown', event => {
  const { key, target, shiftKey, ctrlKey, altKey, metaKey } = event
  const way = keys[key]
  if (!way || ctrlKey || altKey || metaKey || event.defaultPrevented || isMasked.value) return
  if (shiftKey && key !== ' ') return // Shift with such a key selects text
  const focused = target as Element
  const takesKey = `textarea, video, [contenteditable], [tabindex="0"]${key.startsWith('Page') ? '' : ', input'}`
  if (focused.closest(takesKey)) return
  if ((key === ' ' && focused.closest('button, a')) || isInScrolled(focused)) return
  const part = mainPart()
  if (!part) return
  event.preventDefault() // the browser would also scroll the part in which the mouse was last pressed
  scroll(part, shiftKey ? -way(part) : way(part))
})

/** The event that pressed the mouse button. Undefined after a touch. */
let pressed: PointerEvent | undefined
addEventListener(
  'pointerdown',
  event => {
    pressed = event.pointerType === 'mouse' ? event : undefined
    const [target, selection] = [event.target as HTMLElement, getSelection()]
    if (!pressed || event.button || event.shiftKey || target.isContentEditable) return
    // Pressing selected text would drag it instead of clicking.
    if (selection?.isCollapsed === false && selection.containsNode(target, true)) selection.empty()
  },
  { capture: true, passive: true },
)
addEventListener('dragstart', event => {
  const { nodeName, isContentEditable } = event.target as HTMLElement
  if (['IMG', 'A'].includes(nodeName) && !isContentEditable) event.preventDefault()
})

/** Whether the user has selected text, and not just a letter by an unsteady click. */
function hasDrawnOver(text: Element, { clientX, clientY }: PointerEvent, from: PointerEvent): boolean {
  const selection = getSelection()
  const isDrawn = Math.hypot(clientX - from.clientX, clientY - from.clientY) > 4
  return isDrawn && String(selection).trim().length > 1 && selection!.containsNode(text, true)
}
addEventListener(
  'click',
  event => {
    const target = event.target as Element
    if (!pressed || !event.detail) return
    // Selecting text in a sheet may end on the backdrop. That must not close the sheet.
    const hasLeft = target.matches('.mask') && pressed.target !== target
    if (!hasLeft && !hasDrawnOver(target, event, pressed)) return
    event.stopPropagation()
    event.preventDefault()
  },
  { capture: true },
)

/** The page or overlay in which the mouse was last pressed. */
let layer: Element | null = null
addEventListener(
  'mousedown',
  event => {
    const now = (event.target as Element).closest('.page, .mask')
    // A double click that has opened this layer neither selects its text nor takes the focus from its field.
    if (event.detail > 1 && now !== layer) event.preventDefault()
    else layer = now
  },
  { capture: true },
)

export {} // imported for its side effects
