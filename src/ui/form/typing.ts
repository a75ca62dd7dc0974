// Normalises typed amounts, phone numbers and codes, in fields with `type="tel"` or an `inputmode` ("text" for codes with letters).
// Selects an amount or a password on a tap. In a form, `enterkeyhint="next"` makes "Enter" focus the next field.
import { afterTap, tapLimits } from '../overlay/lastTap'
import { retype } from './retype'

const normalised = ':is(input, textarea):is([type=tel], [inputmode]:not([inputmode=email]))'
/**
 * Fields for amounts and counts, which users replace as a whole. Phone numbers and codes, in which they correct single digits, have
 * a `type`.
 */
const amounts = 'input:is([inputmode=decimal], [inputmode=numeric]):not([type])'
const replaceable = `${amounts}, [type=password]`
const phones = ':is([type=tel], [inputmode=tel])'

type Field = HTMLInputElement | HTMLTextAreaElement
const fieldOf = ({ target }: Event, kind: string) =>
  target instanceof Element && target.matches(kind) ? (target as Field) : undefined

/** The last tap into the focused field, and whether the user has typed since. */
let tapped: MouseEvent | undefined
let isTyped = false
/** The text that was selected for the user to replace. */
let offered: string | undefined
function forgetTap() {
  tapped = offered = undefined
  isTyped = false
}
function select(field: Field) {
  offered = field.value
  field.select()
}
const isWhole = ({ selectionStart, selectionEnd, value }: Field) => selectionEnd! - selectionStart! === value.length

/** Calls `then` after the tap, when the browser has placed the cursor. */
const afterCursor = (field: Field, then: () => unknown) =>
  afterTap(() => {
    if (document.activeElement === field && !isTyped) then()
  })
/** Selects all, unless the user has just selected a part with the mouse. */
const offer = (field: Field) =>
  afterCursor(field, () => (field.selectionStart === field.selectionEnd || isWhole(field)) && select(field))

addEventListener('focusin', event => {
  forgetTap()
  const field = fieldOf(event, replaceable)
  if (field) offer(field)
})
const isOfMouse = (tap: MouseEvent) => (tap as PointerEvent).pointerType === 'mouse'
const isSoonAfterTap = ({ timeStamp }: Event) =>
  !!tapped && !isOfMouse(tapped) && timeStamp - tapped.timeStamp < tapLimits.within
addEventListener(
  'selectionchange',
  event => {
    const field = document.activeElement as Field | null
    if (offered === undefined || !field?.matches(replaceable)) return
    // Selects all again if a loaded record has replaced the text, or if a double tap has selected a word.
    if (field.value !== offered || (isSoonAfterTap(event) && !isWhole(field))) select(field)
  },
  { capture: true },
)
addEventListener('change', forgetTap) // the next tap selects all again, even if "Enter" has left the focus in the field
// A tap into a field that has the focus causes no `focusin`. Popups focus their field, and on some phones a tap on a button leaves
// the focus in the field.
addEventListener('click', event => {
  const field = fieldOf(event, replaceable)
  // A tap always selects a password, since the user can't see what he has typed.
  if (!field || field.type === 'password') forgetTap()
  if (!field) return
  const isSecond = isOfMouse(event)
    ? event.detail > 1
    : isSoonAfterTap(event) && Math.hypot(event.x - tapped!.x, event.y - tapped!.y) < tapLimits.near
  const isFirst = !tapped && !isTyped
  tapped = event
  isTyped = false
  if (isSecond) afterCursor(field, () => select(field))
  else if (isFirst) offer(field)
  else placeCursor(field, event)
})

/** Puts the cursor where the finger was: on a touch, unlike a mouse click, browsers keep the selection. */
function placeCursor(field: Field, tap: MouseEvent) {
  offered = undefined
  if (isOfMouse(tap)) return
  // Some browsers lack this function.
  const place = (document as Partial<Document>).caretPositionFromPoint?.(tap.clientX, tap.clientY)
  if (place?.offsetNode !== field) return
  afterCursor(field, () => isWhole(field) && field.setSelectionRange(place.offset, place.offset))
}

/** The field in which "Enter" was pressed, unless that has submitted a form or inserted a line break. */
let entered: Field | undefined
addEventListener('keydown', event => {
  offered = undefined // from now on the user edits the text
  // In Safari, the "Enter" that ends composing has the code 229.
  const isEnter = event.key === 'Enter' && !event.isComposing && event.keyCode !== 229
  entered = isEnter ? fieldOf(event, event.defaultPrevented ? 'textarea' : 'input:read-write') : undefined
  const field = isEnter && fieldOf(event, 'form [enterkeyhint=next]')
  if (!field) return
  event.preventDefault() // or it would submit the form
  const fields = [...field.form!.querySelectorAll<Field>(':is(input, textarea):read-write')]
  fields[fields.indexOf(field) + 1]?.focus()
})
addEventListener('submit', () => (entered = undefined), { capture: true })
// An "Enter" without another effect closes the phone's keyboard.
addEventListener('keyup', ({ target }) => target === entered && entered?.blur())

/** Normalises "１２．５" from some keyboards, "1,234.50" from spreadsheets, and phone numbers with spaces. */
const normalise = (field: Field): boolean =>
  retype(field, text => {
    const plain = text.replace(/[！-～]/g, wide => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    if (field.matches(phones)) return plain.replace(/\s/g, '')
    const thousands = field.matches(amounts) && /^\s*[-+]?[1-9]\d{0,2}(,\d{3})+(?=\.)/.exec(plain)?.[0]
    return thousands ? thousands.replaceAll(',', '') + plain.slice(thousands.length) : plain
  })
// Captures, so that `v-model` reads the normalised text. Text can't be changed while it is being composed.
addEventListener(
  'input',
  event => {
    isTyped = true
    offered = undefined
    const field = fieldOf(event, normalised)
    if (field && !(event as InputEvent).isComposing) normalise(field)
  },
  { capture: true },
)
addEventListener(
  'compositionend',
  event => {
    const field = fieldOf(event, normalised)
    if (field && normalise(field)) field.dispatchEvent(new Event('input', { bubbles: true }))
  },
  { capture: true },
)

export {} // imported for its side effects
