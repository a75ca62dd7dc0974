// Puts texts of the catalogue together, with the blanks, marks and capitals that the language wants.
import { langOptions } from './options'
import { locale, t, written, type TextKey } from './texts'

type Mark = '（' | '）' | '，' | '？' | '！' | '：' | '(' | ')' | ',' | '?' | '!' | '/' | '-' | '...' | ' '
/** What a language writes in place of a mark. */
const marks: Record<string, Partial<Record<string, string>>> = {
  Chinese: {},
  Japanese: { '，': '、', ',': '、', '(': '（', ')': '）', '?': '？', '!': '！' },
  western: { '，': ', ', '（': '(', '）': ')', '？': '?', '！': '!' },
}

interface AsIs {
  asIs: string
}
type Piece = TextKey | Mark | number | AsIs

/** In a phrase: what somebody typed, what the server sent, a name or a code. It shows letter by letter. */
export const asIs = (text: string | number | null | undefined): AsIs => ({ asIs: String(text ?? '') })

const writing = () => langOptions.find(({ key }) => key === locale.value)!

function markOf(mark: string): string {
  const { colon, marks: kind } = writing()
  if (mark === '：') return colon
  const own = marks[kind]![mark] ?? mark
  return colon.startsWith('\u00a0') && /[?!]/.test(own) ? `\u00a0${own}` : own
}

const plainWord = /^(?:[AÀ]|\p{Lu}[\p{Ll}'’-]+[,.]?)$/u
/** Texts that begin with a name, or hold one. */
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
/** A text as it reads within a phrase: names and abbreviations keep their capitals. */
function within(key: TextKey, text: string): string {
  if (names.has(key)) return text
  const words = text.split(' ')
  const long = words.filter(word => word.length > 3)
  const headline = long.length > 1 && long.every(word => /^\P{Ll}/u.test(word)) // "Equipment Grouping"
  const small = (word: string, at: number) => (headline || !at) && plainWord.test(word)
  return words.map((word, at) => (small(word, at) ? word.toLowerCase() : word)).join(' ')
}
const sentenceStart = /(?:^|[.!?:])\s*$/

const opens = /[(/\u00a0\p{Sc}]$/u
const closes = /^[),.:?!/%…º\u00a0]/
const isThai = (letter = '') => /\p{Script=Thai}/u.test(letter)

/** Both sides with one blank between them, or none. */
function join(left: string, right: string): string {
  const { blanks } = writing()
  const [before, after] = [left.replace(/ +$/, ''), right.replace(/^ +/, '')]
  const given = before !== left || after !== right
  const apart = {
    nothing: given,
    scripts: given || isThai(before.at(-1)) !== isThai(after[0]) || after.startsWith('('),
    words: true,
  }[blanks]
  const touch = blanks !== 'nothing' && (opens.test(before) || closes.test(after))
  return before && apart && !touch ? `${before} ${after}` : before + after
}

function add(said: string, piece: Piece): string {
  if (typeof piece === 'number') return join(said, String(piece))
  if (typeof piece === 'object') return piece.asIs ? join(said, piece.asIs) : said
  if (!/\p{L}/u.test(piece)) return join(said, markOf(piece))
  const key = piece as TextKey
  const text = written(key)
  if (!text || writing().blanks !== 'words') return join(said, text)
  const word = text.trimStart()
  return join(said, sentenceStart.test(said) ? word.replace(/^./u, first => first.toUpperCase()) : within(key, word))
}

/**
 * Texts, marks and values as one phrase: `phrase('common.total', 3)`. Chinese shows the pieces as they are given; other
 * languages put blanks and marks as they write them. It serves for counts and notes; a sentence is one text with places.
 */
export const phrase = (...pieces: Piece[]): string => pieces.reduce(add, '').trim()

/** A text with a number in brackets behind it, such as a button that says how many are marked; without one as it is. */
export const counted = (text: TextKey, count: number): string => (count ? phrase(text, '(', count, ')') : phrase(text))

/** Names one behind the other. */
export const listed = (names: readonly string[]): string =>
  phrase(...names.flatMap((name, n) => (n ? (['，', asIs(name)] as const) : [asIs(name)])))

const beginsChinese = /^\p{Script=Han}/u
const endsChinese = /\p{Script=Han}$/u
/** A region or an address, from the largest name to the smallest. By how it is written itself: Chinese ones have no blanks. */
export const placeOf = (...names: readonly (string | null | undefined)[]): string =>
  names.reduce<string>((place, name) => {
    if (!place || !name) return place || (name ?? '')
    return place + (endsChinese.test(place) || beginsChinese.test(name) ? '' : ' ') + name
  }, '')

/** Asks whether something is to be done: "Delete?". A question that names more than the verb is a text of its own. */
export const question = (verb: TextKey): string => t('own.question', [t(verb)])

/** A label with its colon, for a value that stands in an element of its own. */
export function labelOf(label: TextKey | AsIs): string {
  const text = typeof label === 'string' ? t(label) : label.asIs
  return text.replace(/\s*[:：]?\s*$/, '') + writing().colon
}

/** A label with its value: "Status: on". */
export const labelled = (label: TextKey | AsIs, value: string | number | null | undefined): string =>
  labelOf(label) + (value ?? '')
