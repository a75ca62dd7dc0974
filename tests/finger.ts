// Taps elements as a user does: where they are on the screen, and only if nothing covers them.
import { vi } from 'vitest'
import { commands } from 'vitest/browser'
import type { Moment } from './commands'
import { frame } from './frames'

declare module 'vitest/browser' {
  interface BrowserCommands {
    press: (x: number, y: number, finger: boolean) => Promise<void>
    touch: (moments: Moment[]) => Promise<void>
  }
}

interface Place {
  x: number
  y: number
}

/** The centre of an element's visible first line, moved by `aside`, and the topmost element there. */
function middle(element: Element, aside?: Partial<Place>) {
  const box = [...element.getClientRects()].find(({ width, height }) => width * height > 1)
  if (!box) return undefined
  const x = (Math.max(box.left, 0) + Math.min(box.right, innerWidth)) / 2 + (aside?.x ?? 0)
  const y = (Math.max(box.top, 0) + Math.min(box.bottom, innerHeight)) / 2 + (aside?.y ?? 0)
  return { x, y, met: document.elementFromPoint(x, y) }
}

const buttonOf = (element: Element) => element.closest('button, a, [role=button]')
/** Whether the element reacts to a tap on `met`. */
const reaches = (element: Element, met: Element) =>
  (buttonOf(element) ?? element.closest('label') ?? element).contains(met) || met.closest('label')?.control === element

/** Why an element can't be tapped, or undefined if it can. */
function hindrance(element: Element, place: ReturnType<typeof middle>, before: typeof place) {
  if (!place) return 'does not show'
  if (place.x !== before?.x || place.y !== before.y) return 'moves'
  const control = buttonOf(element) ?? element.closest('label')?.control ?? element
  if (control.matches(':disabled, [aria-disabled=true]')) return 'is locked'
  const { met } = place
  if (!met) return 'is beyond the screen'
  return reaches(element, met) ? undefined : `lies under ${(met.cloneNode() as Element).outerHTML}`
}

/** Returns where to tap an element. Throws if it can't be tapped. */
async function placeOf(element: Element, aside?: Partial<Place>, block?: ScrollLogicalPosition) {
  if (block) element.scrollIntoView({ block, inline: 'nearest', behavior: 'instant' })
  const before = middle(element, aside)
  await frame()
  const place = middle(element, aside)
  const fault = hindrance(element, place, before)
  if (fault) throw new Error(`${element.outerHTML} can't be tapped: it ${fault}`)
  return place!
}

/** Converts a position to the test runner's page, which may show the app smaller. */
function inBrowser({ x, y }: Place): Place {
  const { left, top, width } = frameElement!.getBoundingClientRect()
  const scale = width / innerWidth
  return { x: left + x * scale, y: top + y * scale }
}

const events = ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']

/** Taps at a position. Cancels the tap and throws if another element has moved there. */
async function press(element: Element, x: number, y: number, finger = false) {
  let hits: boolean | undefined
  const heard = new AbortController()
  // A touch leads to a click only later.
  const clicked = new Promise<void>(resolve => {
    const hear = (event: Event) => {
      if (!event.isTrusted) return // dispatched by the app
      hits ??= event.target instanceof Element && reaches(element, event.target)
      if (event.type === 'click') resolve()
      if (hits) return
      event.stopImmediatePropagation()
      event.preventDefault()
    }
    for (const event of events) addEventListener(event, hear, { capture: true, signal: heard.signal })
  })
  const at = inBrowser({ x, y })
  await commands.press(at.x, at.y, finger)
  // A touch handler may have prevented the click.
  await Promise.race([clicked, new Promise(resolve => setTimeout(resolve, 1000))])
  heard.abort()
  if (!hits) throw new Error(`${element.outerHTML} was no longer where it was tapped`)
}

const scrolls = [undefined, 'nearest', 'center', 'end', 'start'] as const

/** Waits until an element can be tapped. Calls `find` for each attempt, since an overlay with the same text may open. */
async function reach<T extends Element>(
  find: () => T,
  then: (element: T, x: number, y: number) => unknown,
  aside?: Partial<Place>,
) {
  let attempt = 0
  await vi.waitFor(
    async () => {
      const element = find()
      const { x, y } = await placeOf(element, aside, scrolls[attempt++ % scrolls.length])
      await then(element, x, y)
    },
    { timeout: 30_000, interval: 20 },
  )
}

export const tap = (find: () => Element): Promise<void> => reach(find, press)
/** Taps by finger instead of mouse, in the element's centre or `aside` of it. */
export const touch = (find: () => Element, aside?: Partial<Place>): Promise<void> =>
  reach(find, (element, x, y) => press(element, x, y, true), aside)

type Field = HTMLInputElement | HTMLTextAreaElement

export const type = (find: () => Field, text: string): Promise<void> =>
  reach(find, field => {
    if (field.readOnly) throw new Error(`${field.outerHTML} can only be read`)
    field.focus()
    field.select()
    document.execCommand(text ? 'insertText' : 'delete', false, text)
  })

/** A finger's start, relative to the element's centre, and its movement, in px. */
interface Way {
  from?: Partial<Place>
  by?: Partial<Place>
}
interface Manner {
  /** How long the fingers rest before they move, in ms. */
  rest?: number
  /** How long they rest before they lift, in ms. If 0, the content scrolls on. */
  stop?: number
  /** Keeps the fingers on the screen until `liftFingers`. */
  stay?: boolean
}
const step = 12

/** Moves one or more fingers over an element. */
export const swipe = (
  find: () => Element,
  ways: Way[],
  { rest = step, stop = 0, stay }: Manner = {},
): Promise<void> => {
  const first = ways[0]!.from
  return reach(
    find,
    (_, x, y) => {
      const middle = { x: x - (first?.x ?? 0), y: y - (first?.y ?? 0) }
      const steps = 10
      const at = (part: number) =>
        ways.map(({ from, by }) =>
          inBrowser({
            x: middle.x + (from?.x ?? 0) + (by?.x ?? 0) * part,
            y: middle.y + (from?.y ?? 0) + (by?.y ?? 0) * part,
          }),
        )
      const moments: Moment[] = [{ fingers: at(0), ms: rest }]
      for (let n = 1; n <= steps; n++) moments.push({ fingers: at(n / steps), ms: n < steps ? step : stop })
      return commands.touch(stay ? moments : [...moments, { fingers: [], ms: 0 }])
    },
    first,
  )
}
/** Lifts the fingers, or lets the phone cancel the touch, as for an incoming phone call. */
export const liftFingers = (isCancelled = false): Promise<void> => commands.touch([{ fingers: [], ms: 0, isCancelled }])
