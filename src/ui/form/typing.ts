// Normalises typed amounts, phone numbers and codes, and selects an amount or a password on a tap. A field opts in by naming its
// keyboard: `type="tel"`, or `inputmode`, which is "text" for codes with letters. Within a form, `enterkeyhint="next"` makes
// "Enter" focus the next field.
import { afterTap, tapLimits } from '../overlay/lastTap'
import { retype } from './retype'

const normalised = ':is(input, textarea):is([type=tel], [inputmode]:not([inputmode=email]))'
/**
 * Fields for amounts and counts. A tap selects these and passwords, since users replace them. It doesn't select phone numbers, card
 * numbers and codes, in which users correct single digits.
 */
const amounts = 'input:is([inputmode=decimal], [inputmode=numeric]):not([type])'
const replaceable = `${amounts}, [type=password]`
const phones = ':is([type=tel], [inputmode=tel])'

type Field = HTMLInputElement | HTMLTextAreaElement
const fieldOf = ({ target }: Event, kind: string) =>
  target instanceof Element && target.matches(kind) ? (target as Field) : undefined

/** The last tap into the field since it got the focus, and whether the user has typed since. */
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

/** Calls `then` once the browser has placed the cursor, which it does only after the events of the tap. */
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
    // Selects all again if a record has loaded meanwhile, which moves the cursor to the end, or if the phone has selected a word on
    // a double tap.
    if (field.value !== offered || (isSoonAfterTap(event) && !isWhole(field))) select(field)
  },
  { capture: true },
)
addEventListener('change', forgetTap) // the user has finished typing, perhaps by "Enter", which may leave the focus in the field
// Not every tap into a field causes a `focusin`: a popup has already focused its field, and on some phones a field keeps the focus
// while the user taps a button.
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

/** Puts the cursor where the finger was, since browsers keep a tapped selection. The mouse needs no help. */
function placeCursor(field: Field, tap: MouseEvent) {
  offered = undefined
  if (isOfMouse(tap)) return
  // Not every browser has this function.
  const place = (document as Partial<Document>).caretPositionFromPoint?.(tap.clientX, tap.clientY)
  if (place?.offsetNode !== field) return
  afterCursor(field, () => isWhole(field) && field.setSelectionRange(place.offset, place.offset))
}

/** The field in which "Enter" was pressed, unless that has submitted a form or inserted a line break. */
let entered: Field | undefined
addEventListener('keydown', event => {
  offered = undefined // from now on the user edits the text
  // Safari reports an "Enter" that ends composing with the code 229.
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

/**
 * Normalises "１２．５" from some keyboards, "1,234.50" from spreadsheets and phone numbers in groups. Returns whether it has changed
 * anything.
 */
const normalise = (field: Field): boolean =>
  retype(field, text => {
    const plain = text.replace(/[！-～]/g, wide => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    if (field.matches(phones)) return plain.replace(/\s/g, '')
    const thousands = field.matches(amounts) && /^\s*[-+]?[1-9]\d{0,2}(,\d{3})+(?=\.)/.exec(plain)?.[0]
    return thousands ? thousands.replaceAll(',', '') + plain.slice(thousands.length) : plain
  })
// Captures, so that the field receives the normalised text. Text that is being composed can't be changed.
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
