// What a mouse and a keyboard do that a finger doesn't: scroll from anywhere in the window, select the text of what opens by a tap, drag
// pictures along, and click twice.
import { isMasked } from './notice'
import { gliding } from './units'

const scrolls = (part: Element) =>
  part.scrollHeight > part.clientHeight && /auto|scroll/.test(getComputedStyle(part).overflowY)
/** Whether the browser itself finds something to scroll from here. */
function isInScrolled(part: Element | null): boolean {
  return part !== null && (scrolls(part) || isInScrolled(part.parentElement))
}
/** What scrolls of the page, or of what lies over it: the largest part, but no wheel, which would choose something. */
function mainPart(): Element | undefined {
  const open = [...document.querySelectorAll('.page, .mask')].findLast(surface => !surface.closest('[inert]'))
  const parts = open ? [open, ...open.querySelectorAll(':not([role=listbox], textarea)')].filter(scrolls) : []
  const size = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight
  return parts.reduce<Element | undefined>((most, part) => (most && size(most) >= size(part) ? most : part), undefined)
}

/** What is still to be scrolled, in px. */
let left = 0
let frame = 0
function scroll(part: Element, by: number) {
  if (gliding() === 'instant') return part.scrollBy({ top: by, behavior: 'instant' })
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

/** How far each key scrolls, in px, beside what is still `left`. */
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
  if (shiftKey && key !== ' ') return // it selects text
  const focused = target as Element
  const takesKey = `textarea, video, [contenteditable], [tabindex="0"]${key.startsWith('Page') ? '' : ', input'}`
  if (focused.closest(takesKey)) return
  if ((key === ' ' && focused.closest('button, a')) || isInScrolled(focused)) return
  const part = mainPart()
  if (!part) return
  event.preventDefault() // the browser would scroll, too, from where the mouse was last pressed
  scroll(part, shiftKey ? -way(part) : way(part))
})

/** Where the mouse's button went down. */
let pressed: PointerEvent | undefined
addEventListener(
  'pointerdown',
  event => {
    pressed = event.pointerType === 'mouse' ? event : undefined
    const [target, selection] = [event.target as HTMLElement, getSelection()]
    if (!pressed || event.button || event.shiftKey || target.isContentEditable) return
    // Pressed on a text that is still selected, a browser would drag it along, and hear no click.
    if (selection?.isCollapsed === false && selection.containsNode(target, true)) selection.empty()
  },
  { capture: true, passive: true },
)
// So it does with a picture or a link.
addEventListener('dragstart', event => {
  const { nodeName, isContentEditable } = event.target as HTMLElement
  if (['IMG', 'A'].includes(nodeName) && !isContentEditable) event.preventDefault()
})

/** Who has drawn over a text wants to copy it. A hand that is not quite still has only tapped, also when that selects a letter. */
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
    // Whoever draws over a text in a sheet may let go beside it.
    const hasLeft = target.matches('.mask') && pressed.target !== target
    if (!hasLeft && !hasDrawnOver(target, event, pressed)) return
    event.stopPropagation()
    event.preventDefault()
  },
  { capture: true },
)

/** What the mouse was pressed in last. */
let layer: Element | null = null
addEventListener(
  'mousedown',
  event => {
    const now = (event.target as Element).closest('.page, .mask')
    // A double click has opened it: that neither selects its words nor takes the focus from its field.
    if (event.detail > 1 && now !== layer) event.preventDefault()
    else layer = now
  },
  { capture: true },
)

export {} // it is loaded for what it does
