// Finds elements by what a user reads on the screen.
import { t, type TextKey } from '@/language'

/** Removes soft hyphens and line breaks. */
const spoken = (text: string) =>
  text
    .replace(/\u00AD/g, '')
    .replace(/\s+/g, ' ')
    .trim()
/** Translates a text's key. Other texts stay as they are. */
export const inLanguage = (text: string) => spoken(/^[a-z]\w*(\.\w+)+$/i.test(text) ? t(text as TextKey) : text)

/** The visible layers: dialogs and sheets, the notice, the page. */
const layers = () =>
  [
    ...document.querySelectorAll('body > .mask, body > .scanner'),
    ...document.querySelectorAll('.notice, .page:not(.under)'),
  ]
    .filter(layer => !layer.matches('[class*="-leave-"]')) // without those that are closing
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
/** Rules out most elements without forcing a layout. */
const mayBeNamed = (element: HTMLElement, text: string) =>
  element.matches('input, textarea, [aria-label], [alt]') || letters(element.textContent).includes(letters(text))

const touchable = 'button, a, label, input, textarea, [role=button], [role=option], [role=tab]'

/** The innermost element with this text or name. Prefers the top layer, and elements that react to taps. */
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
/** The element itself, or the field that it contains or labels. */
export const fieldOf = (element: HTMLElement): Field | null =>
  element.matches('input, textarea')
    ? (element as Field)
    : (element.closest('label, .form-row') ?? element).querySelector<Field>('input, textarea')

const choice = 'input:is([type=checkbox], [type=radio]), [aria-pressed], [aria-selected], [aria-checked]'
/** The checkbox, tab or button that a tap on the element toggles. */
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

export const screenText = () =>
  spoken(
    layersFromTop()
      .map(layer => (layer as HTMLElement).innerText)
      .join(' '),
  )

const page = () => document.querySelector('.page:not(.under)')!

export const screen = {
  shows: (text: string) => screenText().includes(inLanguage(text)),
  element: (text: string) => find(text),
  /** The value of the field that `fill` would find. */
  value: (field: string) => {
    const named = find(field, fieldOf)
    return named && fieldOf(named)!.value
  },
  /** Whether an element with this text reacts to taps. */
  canTap: (text: string) =>
    !!find(text, element => {
      const control = element.closest<HTMLElement>(touchable)
      return control && !(control.querySelector('input') ?? control).matches(':disabled, [aria-disabled=true]')
    }),
  /** The texts of the top list's rendered rows or tiles, or what the pattern matches in each. */
  rows: (part = /.*/) => partsOf(rowsOnTop(), part),
  /** The selected ones of `rows`. */
  marked: (part = /.*/) =>
    partsOf(
      rowsOnTop().filter(row => [row, ...row.querySelectorAll(choice)].some(isChosen)),
      part,
    ),
  /** Whether the checkbox, tile or tab with this text is selected. */
  isMarked: (text: string) => {
    const named = find(text, choiceOf)
    return !!named && isChosen(choiceOf(named)!)
  },
  /** Enabled fields and checkboxes of the top page. */
  openFields: () =>
    [...page().querySelectorAll<Field>('input, textarea')].filter(one => !one.disabled && !one.readOnly),
  list: () => page().querySelector('.scroll-list')!,
}
