// What is on the screen, found by what a user reads there.
import { t, type TextKey } from '@/language'

/** Without the places where a long word may part. */
const spoken = (text: string) =>
  text
    .replace(/\u00AD/g, '')
    .replace(/\s+/g, ' ')
    .trim()
/** A text's key stands for the text in the story's language. */
export const inLanguage = (text: string) => spoken(/^[a-z]\w*(\.\w+)+$/i.test(text) ? t(text as TextKey) : text)

/** What can be seen and touched: an open dialog or sheet first, then the notice, then the page on top. */
const layers = () =>
  [
    ...document.querySelectorAll('body > .mask, body > .scanner'),
    ...document.querySelectorAll('.notice, .page:not(.under)'),
  ]
    .filter(layer => !layer.matches('[class*="-leave-"]')) // one that closes has had its answer
    .reverse()
const height = (layer: Element) => Number(getComputedStyle(layer).zIndex)
const layersFromTop = () => {
  const all = layers()
  const masks = all.filter(layer => layer.matches('.mask, .scanner')).sort((one, other) => height(other) - height(one))
  return [...masks, ...all.filter(layer => !masks.includes(layer))]
}
const visible = (element: Element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: false })
const names = (element: Element) =>
  [
    (element as HTMLElement).innerText,
    element.getAttribute('aria-label'),
    element.getAttribute('placeholder'),
    element.getAttribute('alt'),
    element instanceof HTMLInputElement ? element.value : null,
  ].map(name => spoken(name ?? ''))

const letters = (text: string) => text.replace(/[\s\u00AD]/g, '').toLowerCase()
/** Rules most elements out without having them laid out. */
const mayBeNamed = (element: HTMLElement, text: string) =>
  element.matches('input, textarea, [aria-label], [alt]') || letters(element.textContent).includes(letters(text))

const touchable = 'button, a, label, input, textarea, [role=button], [role=option], [role=tab]'

/** What shows or is named by this text: on top before below, deepest first, and rather something to touch. */
export function find(text: string, fits: (element: HTMLElement) => unknown = () => true): HTMLElement | undefined {
  const wanted = inLanguage(text)
  for (const layer of layersFromTop()) {
    const matches = [...layer.querySelectorAll<HTMLElement>('*')].filter(
      element => mayBeNamed(element, wanted) && visible(element) && names(element).includes(wanted) && fits(element),
    )
    const deepest = matches.filter(element => !matches.some(other => other !== element && element.contains(other)))
    const found = deepest.find(element => element.closest(touchable)) ?? deepest[0]
    if (found) return found
  }
  return undefined
}

type Field = HTMLInputElement | HTMLTextAreaElement
/** The field that an element is, holds or labels. */
export const fieldOf = (element: HTMLElement): Field | null =>
  element.matches('input, textarea')
    ? (element as Field)
    : (element.closest('label, .form-row') ?? element).querySelector<Field>('input, textarea')

const choice = 'input:is([type=checkbox], [type=radio]), [aria-pressed], [aria-selected], [aria-checked]'
/** What a touch of this element ticks or presses. */
const choiceOf = (element: HTMLElement) =>
  element.closest(choice) ?? element.closest('label, .scroll-row, .list-row')?.querySelector(choice)
const isChosen = (element: Element) =>
  element.matches(':checked, [aria-pressed=true], [aria-selected=true], [aria-checked=true]')

const place = (row: HTMLElement) => Number(row.dataset.index)
function rowsOnTop(): HTMLElement[] {
  for (const layer of layersFromTop())
    for (const kind of ['.goods-tile', '.menu-tile', '.scroll-row', '.list-row']) {
      const rows = [...layer.querySelectorAll<HTMLElement>(kind)].filter(visible)
      if (rows.length) return kind === '.scroll-row' ? rows.sort((a, b) => place(a) - place(b)) : rows
    }
  return []
}
const partsOf = (rows: HTMLElement[], part: RegExp) => rows.flatMap(row => part.exec(spoken(row.innerText))?.[0] ?? [])

/** Everything that shows, in one line. */
export const screenText = () =>
  spoken(
    layersFromTop()
      .map(layer => (layer as HTMLElement).innerText)
      .join(' '),
  )

const page = () => document.querySelector('.page:not(.under)')!

export const screen = {
  shows: (text: string) => screenText().includes(inLanguage(text)),
  /** What shows or is named by this text, for what only the element tells. */
  element: (text: string) => find(text),
  /** What stands in the field that `fill` would find; undefined without such a field. */
  value: (field: string) => {
    const named = find(field, fieldOf)
    return named && fieldOf(named)!.value
  },
  /** Whether something that says this reacts to a tap; false also when nothing says it. */
  canTap: (text: string) =>
    !!find(text, element => {
      const control = element.closest<HTMLElement>(touchable)
      return control && !(control.querySelector('input') ?? control).matches(':disabled, [aria-disabled=true]')
    }),
  /** The drawn rows or tiles of the list on top, in their order: their texts, or what the pattern finds in each. */
  rows: (part = /.*/) => partsOf(rowsOnTop(), part),
  /** Those of `rows` that are marked. */
  marked: (part = /.*/) =>
    partsOf(
      rowsOnTop().filter(row => [row, ...row.querySelectorAll(choice)].some(isChosen)),
      part,
    ),
  /** Whether the box, tile, tab or switch that says this is marked. */
  isMarked: (text: string) => {
    const named = find(text, choiceOf)
    return !!named && isChosen(choiceOf(named)!)
  },
  /** What can be typed in or ticked on the page on top. */
  openFields: () =>
    [...page().querySelectorAll<Field>('input, textarea')].filter(one => !one.disabled && !one.readOnly),
  /** The scrolling part of the page on top. */
  list: () => page().querySelector('.scroll-list')!,
}
