import { computed, nextTick, onBeforeUnmount, shallowRef, watch } from 'vue'
import { followFingers, followMouse, type Finger, type Gesture } from '@/ui/fingers'
import { scrollBehavior } from '@/ui/units'
import { withMove } from './drinkOrder'

/** How long a finger must rest on a tile to drag it, in ms, and how far it may move meanwhile, in px. */
const [rest, stray] = [150, 5]
/** Dragging this close to an end of the list scrolls it, in px. */
const edge = 80

/**
 * Sorts tiles by dragging, with a mouse or a finger. A finger has to rest on the tile first; if it moves at once, it scrolls. Put
 * an element into a `ScrollList`, render only the tiles in it, in the order of `shown`, and bind `events` to it.
 */
export function useSorting<Row>(rows: () => readonly Row[], drop: (from: number, to: number) => void) {
  /** The dragged row, and its current position. */
  const drag = shallowRef<{ row: Row; to: number }>()
  const shown = computed(() => {
    if (!drag.value) return rows()
    const { row, to } = drag.value
    return withMove(rows(), rows().indexOf(row), to)
  })

  /** The touched tile, the finger's start and current position, and the offset of the tile's corner from the finger. */
  let tile: HTMLElement | undefined
  let from: Finger
  let finger: Finger
  let grip: Finger
  let list: Element
  let resting: ReturnType<typeof setTimeout> | undefined
  let scrolling: ReturnType<typeof setInterval> | undefined

  const tiles = () => [...tile!.parentElement!.children] as HTMLElement[]
  const slotOf = ({ offsetLeft, offsetTop }: HTMLElement): Finger => ({ x: offsetLeft, y: offsetTop })
  /** The position of the dragged tile in the list. */
  const heldPosition = (): Finger => ({ x: finger.x + grip.x, y: finger.y + grip.y + list.scrollTop })
  const placeOf = (one: HTMLElement) => (drag.value && one === tile ? heldPosition() : slotOf(one))
  const shift = (slot: Finger, place: Finger) => `translate(${place.x - slot.x}px, ${place.y - slot.y}px)`
  const placeTile = () => void (tile!.style.transform = shift(slotOf(tile!), heldPosition()))

  /** Applies a change, and animates the tiles to their new places. */
  async function rearrange(change: () => void) {
    const before = tiles().map(one => [one, placeOf(one)] as const)
    change()
    await nextTick()
    if (drag.value) placeTile()
    if (scrollBehavior() === 'instant') return
    for (const [one, place] of before)
      one.animate({ transform: [shift(placeOf(one), place), 'none'] }, { duration: 150, composite: 'add' })
  }

  /** Moves the tile with the finger. Once its centre is over another place, the tiles in between make room. */
  function carry() {
    placeTile()
    const { row, to: before } = drag.value!
    const corner = heldPosition()
    const [x, y] = [corner.x + tile!.offsetWidth / 2, corner.y + tile!.offsetHeight / 2]
    const to = tiles().findIndex(one => {
      const [right, down] = [x - one.offsetLeft, y - one.offsetTop]
      return right >= 0 && right <= one.offsetWidth && down >= 0 && down <= one.offsetHeight
    })
    if (to >= 0 && to !== before) void rearrange(() => (drag.value = { row, to }))
  }
  function scroll() {
    const { top, bottom } = list.getBoundingClientRect()
    const way = Number(finger.y > bottom - edge) - Number(finger.y < top + edge)
    if (!way) return
    list.scrollTop += way * 8
    carry()
  }
  function pickUp() {
    const to = tiles().indexOf(tile!)
    const { x, y } = slotOf(tile!)
    grip = { x: x - from.x, y: y - from.y - list.scrollTop }
    drag.value = { row: rows()[to]!, to }
    scrolling = setInterval(scroll, 16)
    carry()
  }
  function letGo(drops = false) {
    clearTimeout(resting)
    clearInterval(scrolling)
    if (drag.value) {
      const { row, to } = drag.value
      void rearrange(() => {
        tile!.style.transform = ''
        drag.value = undefined
        const at = rows().indexOf(row)
        if (drops && at !== to) drop(at, to)
      })
    }
    tile = undefined
  }
  watch(rows, now => drag.value && !now.includes(drag.value.row) && letGo(), { flush: 'sync' })
  onBeforeUnmount(letGo)

  const gesture = (isMouse: boolean): Gesture => ({
    down(fingers, event) {
      if (drag.value) return // ignores further fingers
      letGo()
      const target = event.target as Element
      if (fingers.length > 1 || target.closest('button')) return
      tile = ([...(event.currentTarget as Element).children] as HTMLElement[]).find(one => one.contains(target))
      if (!tile) return
      list = tile.closest('.scroll-list')!
      from = finger = fingers[0]!
      if (!isMouse) resting = setTimeout(pickUp, rest)
    },
    move(fingers, event) {
      if (!tile) return
      finger = fingers[0]!
      if (!drag.value) {
        if (Math.hypot(finger.x - from.x, finger.y - from.y) <= stray) return
        if (!isMouse) return letGo()
        pickUp()
      }
      if (event.cancelable) event.preventDefault()
      carry()
    },
    up(fingers, taken) {
      if (!fingers.includes(finger)) letGo(!taken)
    },
  })
  return {
    shown,
    dragged: computed(() => drag.value?.row),
    events: { ...followFingers(gesture(false)), ...followMouse(gesture(true)) },
  }
}
