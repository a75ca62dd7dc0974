import { computed, nextTick, onBeforeUnmount, shallowRef, watch } from 'vue'
import { followFingers, followMouse, type Finger, type Gesture } from '@/ui/fingers'
import { scrollBehavior } from '@/ui/units'
import { withMove } from './drinkOrder'

/** To drag a tile, a finger must first rest on it for `rest` ms, without moving more than `stray` px. */
const [rest, stray] = [150, 5]
/** Dragging within so many px of the top or bottom scrolls the list. */
const edge = 80

/**
 * Sorts tiles by dragging. A finger must rest on a tile first, otherwise it scrolls. Inside a `ScrollList`, bind `events` to an
 * element that contains only the tiles, in the order of `shown`.
 */
export function useSorting<Row>(rows: () => readonly Row[], drop: (from: number, to: number) => void) {
  /** The dragged row, and its new index. */
  const drag = shallowRef<{ row: Row; to: number }>()
  const shown = computed(() => {
    if (!drag.value) return rows()
    const { row, to } = drag.value
    return withMove(rows(), rows().indexOf(row), to)
  })

  let tile: HTMLElement | undefined
  let from: Finger // where the finger started
  let finger: Finger
  let grip: Finger // from the finger to the tile's corner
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

  /** Moves the tile with the finger. The other tiles make room where its centre is. */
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
