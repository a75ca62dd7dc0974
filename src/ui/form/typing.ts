// How a field for an amount, a number, a code or a secret takes what is typed into it. It names its keyboard, also "text" for a code
// that may have letters; a field for words names none.
const numbers = ':is(input, textarea):is([type=tel], [inputmode]:not([inputmode=email]))'
/** What is typed anew rather than written on: amounts, counts and secrets. Phone numbers, cards and codes are mended digit by digit. */
const figures = 'input:is([inputmode=decimal], [inputmode=numeric]):not([type]), [type=password]'

type Field = HTMLInputElement | HTMLTextAreaElement
const fieldOf = ({ target }: Event, kind: string) =>
  target instanceof Element && target.matches(kind) ? (target as Field) : undefined

/** What the user has done in the field since he came to it. */
let isTapped = false
let isTyped = false
/** What was selected there, for him to type in its place. */
let offered: string | undefined
function comeAnew() {
  isTapped = isTyped = false
  offered = undefined
}
function select(field: Field) {
  offered = field.value
  field.select()
}

/** Browsers put the cursor where the finger was only after they have told of it. */
const afterTap = (field: Field, then: () => void) =>
  setTimeout(() => {
    if (document.activeElement === field && !isTyped) then()
  })

addEventListener('focusin', event => {
  comeAnew()
  const field = fieldOf(event, figures)
  if (!field) return
  select(field)
  afterTap(field, () => select(field))
})
// The record may come only now, with another value: that puts the cursor behind it.
addEventListener(
  'selectionchange',
  () => {
    const field = document.activeElement
    if (offered === undefined || isTyped || !field?.matches(figures)) return
    if ((field as Field).value !== offered) select(field as Field)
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
  if (isTapped) mend(field, event)
  else afterTap(field, () => select(field))
  isTapped = true
})

/** Puts the cursor where the finger was: a browser leaves a selection as it is when it is touched. */
function mend(field: Field, { clientX, clientY }: MouseEvent) {
  // Not every browser has it.
  const place = (document as Partial<Document>).caretPositionFromPoint?.(clientX, clientY)
  if (place?.offsetNode !== field) return
  afterTap(field, () => {
    offered = undefined
    const isWhole = field.selectionEnd! - field.selectionStart! === field.value.length
    if (isWhole) field.setSelectionRange(place.offset, place.offset)
  })
}

/** Some keyboards write "１２．５". Tells whether the field held anything of that kind. */
function narrow(field: Field): boolean {
  const plain = field.value.replace(/[！-～]/g, wide => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
  if (plain === field.value) return false
  const cursor = field.selectionStart
  field.value = plain
  field.setSelectionRange(cursor, cursor)
  return true
}
// Before the field itself hears of it. What a keyboard is still composing can't be touched.
addEventListener(
  'input',
  event => {
    isTyped = true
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
