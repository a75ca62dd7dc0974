import { money2, rounded } from '@/domain/money'
import { valueOrDash } from '@/domain/valueOrDash'
import { asIs, phrase, type TextKey } from '@/language'
import { price, wholePrice } from '@/shared/currency'

/** A missing value becomes a dash, not 0%. Some values arrive with a percent sign. */
function percent(value: unknown, form: (value: unknown) => string): string {
  if (value === undefined || value === null || value === '') return valueOrDash(value)
  const amount = form(value)
  return amount.endsWith('%') ? amount : phrase(asIs(amount), 'common.percentUnit')
}

const forms = {
  text: (value: unknown) => String(value ?? ''),
  number: (value: unknown) => String(value ?? 0),
  /** With the currency. `amount` lacks it, for tables. */
  money: price,
  amount: money2,
  wholeMoney: wholePrice,
  percent: (value: unknown) => percent(value, money2),
  wholePercent: (value: unknown) => percent(value, rounded),
}

/** A figure from the server: its title, field and format. */
export interface Figure<Counted> {
  title: TextKey | (() => string)
  /** A field, or a function of several. */
  of: (keyof Counted & string) | ((counted: Counted) => unknown)
  form?: keyof typeof forms
  colour?: 'red' | 'green' | ((counted: Counted) => 'red' | 'green')
  /** False omits the figure. */
  shown?: boolean
  /** Shows "—", such as for growth without an earlier period. */
  unknown?: boolean
  /** The width of its table column, in px. */
  width?: number
}

const shownOf = <Counted>(figures: readonly Figure<Counted>[]): readonly Figure<Counted>[] =>
  figures.filter(({ shown = true }) => shown)

const titleOf = <Counted>({ title }: Figure<Counted>): string => (typeof title === 'function' ? title() : phrase(title))

function textOf<Counted>({ of, form = 'text', unknown }: Figure<Counted>, counted: Counted): string {
  if (unknown) return '—'
  return forms[form](typeof of === 'function' ? of(counted) : counted[of])
}

const colourOf = <Counted>({ colour, unknown }: Figure<Counted>, counted: Counted) =>
  unknown ? undefined : typeof colour === 'function' ? colour(counted) : colour

/** The figures for a `FigureGrid`. Until they have loaded there are only labels. */
export const countedIn = <Counted>(figures: readonly Figure<Counted>[], counted: Counted | undefined) =>
  shownOf(figures).map(figure => ({
    label: titleOf(figure),
    value: counted && textOf(figure, counted),
    colour: counted && colourOf(figure, counted),
  }))

/** The content of a `FigureTable`. */
export interface Table {
  titles: readonly { text: string; isText: boolean; width: number }[]
  rows: readonly unknown[]
  cellsOf: (row: unknown) => { text: string; colour: 'red' | 'green' | undefined }[]
  open?: ((row: unknown) => void) | undefined
}
export function tableOf<Row>(all: readonly Figure<Row>[], rows: readonly Row[], open?: (row: Row) => void): Table {
  const columns = shownOf(all)
  return {
    titles: columns.map(column => ({
      text: titleOf(column),
      isText: (column.form ?? 'text') === 'text',
      width: column.width ?? 96,
    })),
    rows,
    cellsOf: row => columns.map(column => ({ text: textOf(column, row as Row), colour: colourOf(column, row as Row) })),
    open: open && (row => open(row as Row)),
  }
}
