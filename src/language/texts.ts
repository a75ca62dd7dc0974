import { computed, shallowRef } from 'vue'
import { figure } from '@/domain/numbers'
import { unlessEmpty } from '@/platform/unlessEmpty'
import type ownZh from './own/zh.json'
import type zh from './packs/zh.json'
import { langOptions, type Locale } from './options'

export type { Locale }

type Paths<Node> = {
  [Name in keyof Node & string]: Node[Name] extends string ? Name : `${Name}.${Paths<Node[Name]>}`
}[keyof Node & string]
/** Dotted key of a text. A question's beginning is none: `question` says it whole. */
export type TextKey = Exclude<Paths<typeof zh> | Paths<typeof ownZh>, 'tips.ifWant'>

interface Pack {
  [name: string]: Pack | string
}

/** With our own texts in them, see `scripts/joinedTexts.mts`. */
const packs = import.meta.glob<Pack | undefined>('./packs/*.json', { import: 'default' })

const current = shallowRef<{ locale: Locale; pack: Pack }>({ locale: 'zh', pack: {} })

/** The language whose texts show. */
export const locale = computed(() => current.value.locale)

let latest = 0

/** Loads the pack first and then changes every text at once. When it can't be loaded, the texts stay and it throws. */
export async function setLocale(next: Locale): Promise<void> {
  const mine = ++latest
  const pack = unlessEmpty(await packs[`./packs/${next}.json`]!())
  if (mine !== latest) return
  current.value = { locale: next, pack }
  document.documentElement.lang = next.replace(/_.*/, '')
}

/** The parts of a pack come as texts, each of which is read when it is first wanted. */
function below(node: Pack, name: string): Pack | string | undefined {
  const part = node[name]
  return typeof part === 'string' && part.startsWith('{"') ? (node[name] = JSON.parse(part) as Pack) : part
}

/** The text of a key as its pack writes it. */
export function written(key: TextKey): string {
  let node: Pack | string | undefined = current.value.pack
  for (const name of key.split('.')) node = typeof node === 'object' ? below(node, name) : undefined
  return typeof node === 'string' ? node : key
}

/** What follows an amount, or continues a sentence. */
const continues = /(?:[uU]nit|own\.unit\.\w+|(?:machine|money)Unit1|inMinute|minutePrice|select\.to|guide)$/
/** A pack's texts as they stand alone, each made when it is first wanted. */
const alone = computed(() => {
  const { locale } = current.value
  const hasCapitals = langOptions.some(({ key, blanks }) => key === locale && blanks === 'words')
  const texts = new Map<TextKey, string>()
  return (key: TextKey) => {
    let text = texts.get(key)
    if (text === undefined) {
      text = written(key)
      if (hasCapitals && text !== key && !continues.test(key))
        text = text.replace(/^\s*\p{Ll}/u, first => first.toUpperCase())
      texts.set(key, text)
    }
    return text
  }
})

/**
 * The text of a key in the current language, with {name} or {0} filled in; a key that has no text shows as itself. As a
 * label or a button it begins with a capital, however its pack writes it. A value that is missing shows as a dash.
 */
export function t(key: TextKey, values?: Record<string, unknown> | readonly unknown[]): string {
  const text = alone.value(key)
  if (!values) return text
  const given = values as Record<string, unknown>
  return text.replace(/\{(\w+)\}/g, (all, name: string) => (name in given ? figure(given[name]) : all))
}
