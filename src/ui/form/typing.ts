// Normalises what is typed into fields for amounts, numbers, codes and secrets. A field opts in by naming its keyboard: `inputmode`,
// "text" included for codes with letters, or `type="tel"`. A field for words names none. In a form, `enterkeyhint="next"` makes "Enter"
// focus the next field.
import { afterTap, quickTap } from '../overlay/lastTap'
import { retype } from './retype'

const numbers = ':is(input, textarea):is([type=tel], [inputmode]:not([inputmode=email]))'
/** What is typed anew rather than written on: amounts, counts and secrets. Phone numbers, cards and codes are mended digit by digit. */
const amounts = 'input:is([inputmode=decimal], [inputmode=numeric]):not([type])'
const figures = `${amounts}, [type=password]`
const phones = ':is([type=tel], [inputmode=tel])'

type Field = HTMLInputElement | HTMLTextAreaElement
const fieldOf = ({ target }: Event, kind: string) =>
  target instanceof Element && target.matches(kind) ? (target as Field) : undefined

/** The user's last tap into the field since he came to it, and whether he has typed since. */
let tapped: MouseEvent | undefined
let isTyped = false
/** What was selected there, for him to type in its place. */
let offered: string | undefined
function comeAnew() {
  tapped = offered = undefined
  isTyped = false
}
function select(field: Field) {
  offered = field.value
  field.select()
}
const isWhole = ({ selectionStart, selectionEnd, value }: Field) => selectionEnd! - selectionStart! === value.length

/** Browsers put the cursor where the finger was only after they have told of it. */
const afterCursor = (field: Field, then: () => unknown) =>
  afterTap(() => {
    if (document.activeElement === field && !isTyped) then()
  })
/** Selects all, unless the user has just selected a part of it with the mouse. */
const offer = (field: Field) =>
  afterCursor(field, () => (field.selectionStart === field.selectionEnd || isWhole(field)) && select(field))

addEventListener('focusin', event => {
  comeAnew()
  const field = fieldOf(event, figures)
  if (field) offer(field)
})
const isOfMouse = (tap: MouseEvent) => (tap as PointerEvent).pointerType === 'mouse'
const isSoonAfterTap = ({ timeStamp }: Event) =>
  !!tapped && !isOfMouse(tapped) && timeStamp - tapped.timeStamp < quickTap.within
addEventListener(
  'selectionchange',
  event => {
    const field = document.activeElement as Field | null
    if (offered === undefined || !field?.matches(figures)) return
    // The record may come only now, with another value: that puts the cursor behind it. And a phone that takes two quick taps for
    // one gesture selects a word, a moment after it has told of them.
    if (field.value !== offered || (isSoonAfterTap(event) && !isWhole(field))) select(field)
  },
  { capture: true },
)
addEventListener('change', comeAnew) // confirmed by a key, the field keeps the focus
// Also in a field that has the focus already: a popup gives it to its own, and not every phone gives it to a button.
addEventListener('click', event => {
  const field = fieldOf(event, figures)
  // Nobody sees what he has typed of a secret so far, so he doesn't go on with it.
  if (!field || field.type === 'password') comeAnew()
  if (!field) return
  const isSecond = isOfMouse(event)
    ? event.detail > 1
    : isSoonAfterTap(event) && Math.hypot(event.x - tapped!.x, event.y - tapped!.y) < quickTap.near
  const isFirst = !tapped && !isTyped
  tapped = event
  isTyped = false
  if (isSecond) afterCursor(field, () => select(field))
  else if (isFirst) offer(field)
  else mend(field, event)
})

/** Puts the cursor where the finger was: a browser leaves a selection as it is when it is touched. The mouse needs no help. */
function mend(field: Field, tap: MouseEvent) {
  offered = undefined
  if (isOfMouse(tap)) return
  // Not every browser has it.
  const place = (document as Partial<Document>).caretPositionFromPoint?.(tap.clientX, tap.clientY)
  if (place?.offsetNode !== field) return
  afterCursor(field, () => isWhole(field) && field.setSelectionRange(place.offset, place.offset))
}

/** The field in which "Enter" went down, unless that has submitted a form or broken a line. */
let entered: Field | undefined
addEventListener('keydown', event => {
  offered = undefined // he goes on with what stands there
  const isEnter = event.key === 'Enter' && !event.isComposing && event.keyCode !== 229 // Safari's for one that ends composing
  entered = isEnter ? fieldOf(event, event.defaultPrevented ? 'textarea' : 'input:read-write') : undefined
  const field = isEnter && fieldOf(event, 'form [enterkeyhint=next]')
  if (!field) return
  event.preventDefault() // submitting
  const fields = [...field.form!.querySelectorAll<Field>(':is(input, textarea):read-write')]
  fields[fields.indexOf(field) + 1]?.focus()
})
addEventListener('submit', () => (entered = undefined), { capture: true })
// Nothing else came of the key: it closes the phone's keyboard.
addEventListener('keyup', ({ target }) => target === entered && entered?.blur())

/**
 * Some keyboards write "１２．５", a spreadsheet copies "1,234.50", and phone numbers come in groups. Tells whether the field held
 * anything of that kind.
 */
const narrow = (field: Field): boolean =>
  retype(field, text => {
    const plain = text.replace(/[！-～]/g, wide => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    if (field.matches(phones)) return plain.replace(/\s/g, '')
    const thousands = field.matches(amounts) && /^\s*[-+]?[1-9]\d{0,2}(,\d{3})+(?=\.)/.exec(plain)?.[0]
    return thousands ? thousands.replaceAll(',', '') + plain.slice(thousands.length) : plain
  })
// Before the field itself hears of it. What a keyboard is still composing can't be touched.
addEventListener(
  'input',
  event => {
    isTyped = true
    offered = undefined
    const field = fieldOf(event, numbers)
    if (field && !(event as InputEvent).isComposing) narrow(field)
  },
  { capture: true },
)
addEventListener(
  'compositionend',
  event => {
    const field = fieldOf(event, numbers)
    if (field && narrow(field)) field.dispatchEvent(new Event('input', { bubbles: true }))
  },
  { capture: true },
)

export {} // it is loaded for what it does
