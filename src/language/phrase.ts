// Joins texts, with the spaces, punctuation and capitals of the current language.
import { langOptions } from './options'
import { locale, t, rawText, type TextKey } from './texts'

type Mark = '（' | '）' | '，' | '？' | '！' | '：' | '(' | ')' | ',' | '?' | '!' | '/' | '-' | '...' | ' '
/** How languages write punctuation marks. A mark that isn't listed stays as it is. */
const marks: Record<string, Partial<Record<string, string>>> = {
  Chinese: {},
  Japanese: { '，': '、', ',': '、', '(': '（', ')': '）', '?': '？', '!': '！' },
  western: { '，': ', ', '（': '(', '）': ')', '？': '?', '！': '!' },
}

interface AsIs {
  asIs: string
}
type Piece = TextKey | Mark | number | AsIs

/** Keeps a part of a phrase unchanged: user input, server data, a name or a code. */
export const asIs = (text: string | number | null | undefined): AsIs => ({ asIs: String(text ?? '') })

const writing = () => langOptions.find(({ key }) => key === locale.value)!

/** French has a space before "?", "!" and ":". */
function markOf(mark: string): string {
  const { colon, marks: kind } = writing()
  if (mark === '：') return colon
  const own = marks[kind]![mark] ?? mark
  return colon.startsWith('\u00a0') && /[?!]/.test(own) ? `\u00a0${own}` : own
}

/** A capitalised word, but no abbreviation such as "ID". */
const plainWord = /^(?:[AÀ]|\p{Lu}[\p{Ll}'’-]+[,.]?)$/u
/** Texts that contain a name, and so keep their capitals. */
const names: ReadonlySet<TextKey> = new Set<TextKey>([
  'common.exportExcel',
  'payTypes.alipay',
  'payTypes.alipayFaceBrushingPay',
  'payTypes.octopusPay',
  'payTypes.taiwanYouYouCardPay',
  'pages.personal.alipay',
  'pages.personal.alipayAccount',
  'pages.personal.alipayAccountBalance',
  'pages.personal.chineseMacao',
  'pages.personal.chineseShanghai',
  'pages.personal.chineseTaiwan',
  'pages.personal.malaysia',
  'pages.personal.registerAlipayMerchant',
  'pages.personal.thailand',
])
/** Lowercases the first word of a text inside a phrase, or all words if all are capitalised, as in "Equipment Grouping". */
function within(key: TextKey, text: string): string {
  if (names.has(key)) return text
  const words = text.split(' ')
  const long = words.filter(word => word.length > 3)
  const headline = long.length > 1 && long.every(word => /^\P{Ll}/u.test(word))
  const small = (word: string, at: number) => (headline || !at) && plainWord.test(word)
  return words.map((word, at) => (small(word, at) ? word.toLowerCase() : word)).join(' ')
}
const sentenceStart = /(?:^|[.!?:])\s*$/

/** No space follows these characters. */
const opens = /[(/\u00a0\p{Sc}]$/u
/** No space precedes these characters. */
const closes = /^[),.:?!/%…º\u00a0]/
const isThai = (letter = '') => /\p{Script=Thai}/u.test(letter)

/** Joins two parts, with one space between them if the language requires it or a part already has it. */
function join(left: string, right: string): string {
  const { blanks } = writing()
  const [before, after] = [left.replace(/ +$/, ''), right.replace(/^ +/, '')]
  const hadSpace = before !== left || after !== right
  const needsSpace = {
    nothing: hadSpace,
    scripts: hadSpace || isThai(before.at(-1)) !== isThai(after[0]) || after.startsWith('('),
    words: true,
  }[blanks]
  const touch = blanks !== 'nothing' && (opens.test(before) || closes.test(after))
  return before && needsSpace && !touch ? `${before} ${after}` : before + after
}

function add(soFar: string, piece: Piece): string {
  if (typeof piece === 'number') return join(soFar, String(piece))
  if (typeof piece === 'object') return piece.asIs ? join(soFar, piece.asIs) : soFar
  if (!/\p{L}/u.test(piece)) return join(soFar, markOf(piece)) // only keys contain letters
  const key = piece as TextKey
  const text = rawText(key)
  if (!text || writing().blanks !== 'words') return join(soFar, text)
  const word = text.trimStart()
  return join(soFar, sentenceStart.test(soFar) ? word.replace(/^./u, first => first.toUpperCase()) : within(key, word))
}

/** Joins texts, punctuation marks and values: `phrase('common.total', 3)`. A sentence should be one text with placeholders. */
export const phrase = (...pieces: Piece[]): string => pieces.reduce(add, '').trim()

/** A text with a count in parentheses. Omits a count of 0. */
export const counted = (text: TextKey, count: number): string => (count ? phrase(text, '(', count, ')') : phrase(text))

/** Names, separated by commas. */
export const listed = (names: readonly string[]): string =>
  phrase(...names.flatMap((name, n) => (n ? (['，', asIs(name)] as const) : [asIs(name)])))

const beginsChinese = /^\p{Script=Han}/u
const endsChinese = /\p{Script=Han}$/u
/** Joins the names of a region or address, largest first. Chinese names get no spaces, whatever the app's language. */
export const placeOf = (...names: readonly (string | null | undefined)[]): string =>
  names.reduce<string>((place, name) => {
    if (!place || !name) return place || (name ?? '')
    return place + (endsChinese.test(place) || beginsChinese.test(name) ? '' : ' ') + name
  }, '')

/** The question of a confirmation dialog: "Delete?". */
export const question = (verb: TextKey): string => t('own.question', [t(verb)])

/** A label with its colon, for a value in another element. */
export function labelOf(label: TextKey | AsIs): string {
  const text = typeof label === 'string' ? t(label) : label.asIs
  return text.replace(/\s*[:：]?\s*$/, '') + writing().colon
}

/** A label with its value: "Status: on". */
export const labelled = (label: TextKey | AsIs, value: string | number | null | undefined): string =>
  labelOf(label) + (value ?? '')
