import { labelOf } from '@/language'

type Label = Parameters<typeof labelOf>[0]

/** Names that people give themselves, however long. */
const nicknames: readonly Label[] = [
  'pages.market.memberNickname',
  'pages.order.idOrNickname',
  'pages.order.userName',
  'pages.personal.nickname',
]
/** What a page tells of a record: labels with their values, for `LabelValue`. A row that is false is left out. */
export const facts = (...rows: (false | readonly [label: Label, value: unknown])[]) =>
  rows.flatMap(row =>
    row
      ? {
          label: labelOf(row[0]),
          value: String(row[1] ?? ''),
          main: row[0] === 'pages.order.payMoney',
          short: nicknames.includes(row[0]),
        }
      : [],
  )
