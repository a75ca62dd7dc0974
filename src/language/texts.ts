import { computed, shallowRef } from 'vue'
import { figure } from '@/domain/numbers'
import { requireExport } from '@/platform/requireExport'
import type ownZh from './own/zh.json'
import type zh from './packs/zh.json'
import { langOptions, type Locale } from './options'

export type { Locale }

type Paths<Node> = {
  [Name in keyof Node & string]: Node[Name] extends string ? Name : `${Name}.${Paths<Node[Name]>}`
}[keyof Node & string]
/** The dotted key of a text. `tips.ifWant` is only the beginning of a question: use `question`. */
export type TextKey = Exclude<Paths<typeof zh> | Paths<typeof ownZh>, 'tips.ifWant'>

interface Pack {
  [name: string]: Pack | string
}

/** `scripts/joinedTexts.mts` adds our own texts to these. */
const packs = import.meta.glob<Pack | undefined>('./packs/*.json', { import: 'default' })

const current = shallowRef<{ locale: Locale; pack: Pack }>({ locale: 'zh', pack: {} })

export const locale = computed(() => current.value.locale)

let latest = 0

/** Loads the pack, then changes all texts at once. Throws if that fails, and keeps the current texts. */
export async function setLocale(next: Locale): Promise<void> {
  const mine = ++latest
  const pack = requireExport(await packs[`./packs/${next}.json`]!())
  if (mine !== latest) return
  current.value = { locale: next, pack }
  document.documentElement.lang = next.replace(/_.*/, '')
}

/** The parts of a pack arrive as JSON strings, which are parsed on first use. */
function below(node: Pack, name: string): Pack | string | undefined {
  const part = node[name]
  return typeof part === 'string' && part.startsWith('{"') ? (node[name] = JSON.parse(part) as Pack) : part
}

/** A text as its pack has it. */
export function rawText(key: TextKey): string {
  let node: Pack | string | undefined = current.value.pack
  for (const name of key.split('.')) node = typeof node === 'object' ? below(node, name) : undefined
  return typeof node === 'string' ? node : key
}

/** Texts that follow an amount or continue a sentence, so they get no capital. */
const continues = /(?:[uU]nit|own\.unit\.\w+|(?:machine|money)Unit1|inMinute|minutePrice|select\.to|guide)$/
/** Texts that stand alone, with a capital if the language has them. Cached. */
const alone = computed(() => {
  const { locale } = current.value
  const hasCapitals = langOptions.some(({ key, blanks }) => key === locale && blanks === 'words')
  const texts = new Map<TextKey, string>()
  return (key: TextKey) => {
    let text = texts.get(key)
    if (text === undefined) {
      text = rawText(key)
      if (hasCapitals && text !== key && !continues.test(key))
        text = text.replace(/^\s*\p{Ll}/u, first => first.toUpperCase())
      texts.set(key, text)
    }
    return text
  }
})

/**
 * The text of a key in the current language, with {name} or {0} filled in. It begins with a capital if the language has them. A
 * missing value shows as a dash, a missing text as its key.
 */
export function t(key: TextKey, values?: Record<string, unknown> | readonly unknown[]): string {
  const text = alone.value(key)
  if (!values) return text
  const given = values as Record<string, unknown>
  return text.replace(/\{(\w+)\}/g, (all, name: string) => (name in given ? figure(given[name]) : all))
}
