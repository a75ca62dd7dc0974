// From seeing something to touching it takes a finger some 0.3 s. Where one control has given way to another by itself, a tap that
// comes sooner was meant for the former, and does nothing. What stayed in its place answers at once, and so does what has come where
// nothing was. A touch is for what it began on.
import { hasComeByItself, quickTap } from './overlay/lastTap'

const controls = 'button, a, label, input, textarea, [role=row]'
const onTop = () => document.querySelector(':is(.page, .overlay):not([inert])')

interface Place {
  x: number
  y: number
}
interface Scene {
  layer: Element
  controls: { element: Element; row: unknown; left: number; top: number; width: number; height: number }[]
  /** When something began to change. */
  changed: number
  /** When that could be seen: a slow phone draws late. */
  until: number
}
/** What could be touched of late; the last one shows. */
let scenes: Scene[] = []
/** What a tap or a key of the user's has changed by then is his own doing. */
let ownUntil = -Infinity
let timer: ReturnType<typeof setTimeout> | undefined

/** The key of the row that it stands in, where that has one: elements of rows may have been another one's. */
function rowOf(element: Element | null): unknown {
  const { row } = (element?.closest('.scroll-row') ?? {}) as { row?: unknown }
  return typeof row === 'object' ? undefined : row
}

/** By how much a page or a sheet that still slides is beside its place. */
function slide(layer: Element): Place {
  const panel = (layer.matches('.page') ? layer : layer.firstElementChild) as HTMLElement | null
  if (!panel) return { x: 0, y: 0 }
  const { left, top } = panel.getBoundingClientRect()
  const around = panel.offsetParent?.getBoundingClientRect()
  return { x: left - panel.offsetLeft - (around?.left ?? 0), y: top - panel.offsetTop - (around?.top ?? 0) }
}

function look() {
  clearTimeout(timer)
  timer = undefined
  const layer = onTop()
  if (!layer) return
  const { x, y } = slide(layer)
  const now = performance.now()
  scenes = scenes.filter(({ until }) => until > now - Math.max(1000, quickTap.unseen)) // a busy phone tells late of a touch
  scenes.push({
    layer,
    controls: [...layer.querySelectorAll(controls)].map(element => {
      const { left, top, width, height } = element.getBoundingClientRect()
      return { element, row: rowOf(element), left: left - x, top: top - y, width, height }
    }),
    changed: Infinity,
    until: Infinity,
  })
}
function change() {
  const shown = scenes.at(-1)
  if (shown?.changed === Infinity) {
    shown.changed = performance.now()
    requestAnimationFrame(() => setTimeout(() => (shown.until = performance.now())))
  }
  timer ??= setTimeout(look, 100)
}

const changes = new MutationObserver(change)
const watchChanges = () =>
  changes.observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['style', 'class', 'inert'],
  })
watchChanges()
for (const event of ['transitionend', 'load'] as const) document.addEventListener(event, change, { capture: true })
addEventListener('resize', () => {
  scenes = [] // a keyboard comes or goes
  change()
})

// Who scrolls sees where things go. Rows come and go all the time then.
let rest: ReturnType<typeof setTimeout> | undefined
const scrolledTo = new WeakMap<Element, number>()
function scrolled({ target }: Event) {
  const part = target instanceof Element ? target : document.documentElement
  const { scrollTop, clientHeight, scrollHeight } = part
  const isBack = scrollTop < (scrolledTo.get(part) ?? 0)
  scrolledTo.set(part, scrollTop)
  if (timer && isBack && scrollTop + clientHeight > scrollHeight - 2) return change() // it ends earlier by itself
  scenes = []
  changes.disconnect()
  clearTimeout(rest)
  rest = setTimeout(() => {
    watchChanges()
    look()
  }, 150)
}
document.addEventListener('scroll', scrolled, { capture: true, passive: true })

const controlOf = (target: EventTarget | null) => (target as Element | null)?.closest?.(controls) ?? null
/** Rows have the same buttons: one of them is told apart by its row. */
const wordsOf = (control: Element) => (control.closest('.scroll-row') ?? control).textContent
/** Whether it is the same control, be it a label and its field, or one that was drawn anew. */
const isSame = (before: Element | null, now: Element | null, isNew = true) =>
  before === now ||
  (!!before &&
    !!now &&
    (before.contains(now) ||
      now.contains(before) ||
      (isNew && !before.isConnected && before.tagName === now.tagName && wordsOf(before) === wordsOf(now))))

/** Whether something else lay there in this scene. */
function wasOther(scene: Scene, control: Element | null, { x, y }: Place): boolean {
  const isNew = !scene.controls.some(({ element }) => element === control)
  const there = scene.controls.filter(
    ({ left, top, width, height }) => x >= left && x < left + width && y >= top && y < top + height,
  )
  return (
    there.length > 0 && !there.some(({ element, row }) => row === rowOf(control) && isSame(element, control, isNew))
  )
}

/** What the touch began on, and whether it was meant. */
let touched: { control: Element | null; row: unknown; isMeant: boolean; isSliding: boolean } | undefined
function begin({ target, clientX, clientY, timeStamp }: PointerEvent) {
  if (timer) look()
  const layer = onTop()
  const aside = layer ? slide(layer) : { x: 0, y: 0 }
  const place = { x: clientX - aside.x, y: clientY - aside.y }
  const control = controlOf(target)
  /** What he has opened or left himself he knows. */
  const isNews = (scene: Scene) => scene.layer === layer || hasComeByItself(ownUntil)
  const gaveWay = scenes.some(
    scene =>
      scene.changed < Infinity &&
      scene.changed >= ownUntil &&
      scene.until >= timeStamp - quickTap.unseen &&
      isNews(scene) &&
      wasOther(scene, control, place),
  )
  touched = { control, row: rowOf(control), isMeant: !gaveWay, isSliding: Boolean(aside.x || aside.y) }
}
addEventListener('pointerdown', begin, { capture: true, passive: true })

const own = () => (ownUntil = performance.now() + 100)
for (const event of ['pointerup', 'keydown', 'input'] as const)
  addEventListener(event, own, { capture: true, passive: true })

addEventListener(
  'click',
  tap => {
    setTimeout(own) // what it changes may take a slow phone long
    const begun = touched
    touched = undefined // a label makes another tap of it
    if (!begun || !tap.detail) return
    // Who goes back twice touches where "Back" will be, before its page has come there.
    const comesToRest = begun.isSliding && !begun.control
    const control = controlOf(tap.target)
    const isIt = begun.row === rowOf(control) && isSame(begun.control, control)
    if (begun.isMeant && (comesToRest || isIt)) return
    tap.stopPropagation()
    tap.preventDefault()
  },
  { capture: true },
)
