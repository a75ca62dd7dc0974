import { computed, shallowRef } from 'vue'
import { valueOrDash } from '@/domain/valueOrDash'
import { requireExport } from '@/platform/requireExport'
import type ownZh from './own/zh.json'
import type zh from './packs/zh.json'
import { langOptions, type Locale } from './options'

export type { Locale }

type Paths<Node> = {
  [Name in keyof Node & string]: Node[Name] extends string ? Name : `${Name}.${Paths<Node[Name]>}`
}[keyof Node & string]
/** The key of a text, such as 'common.edit'. `tips.ifWant` is only the beginning of a question: use `question` instead. */
export type TextKey = Exclude<Paths<typeof zh> | Paths<typeof ownZh>, 'tips.ifWant'>

interface Pack {
  [name: string]: Pack | string
}

/** The build merges the texts of `own/` into these files (`scripts/joinedTexts.mts`). */
const packs = import.meta.glob<Pack | undefined>('./packs/*.json', { import: 'default' })

const current = shallowRef<{ locale: Locale; pack: Pack }>({ locale: 'zh', pack: {} })

export const locale = computed(() => current.value.locale)

let latest = 0

/** Changes all texts once the language has loaded. Throws if it fails to load. */
export async function setLocale(next: Locale): Promise<void> {
  const mine = ++latest
  const pack = requireExport(await packs[`./packs/${next}.json`]!())
  if (mine !== latest) return
  current.value = { locale: next, pack }
  document.documentElement.lang = next.replace(/_.*/, '')
}

/** A text, or a group of texts. Groups such as `pages.login` arrive as JSON strings, parsed on first use. */
function partOf(node: Pack, name: string): Pack | string | undefined {
  const part = node[name]
  return typeof part === 'string' && part.startsWith('{"') ? (node[name] = JSON.parse(part) as Pack) : part
}

/** A text as its file has it, or the key if the text is missing. */
export function rawText(key: TextKey): string {
  let node: Pack | string | undefined = current.value.pack
  for (const name of key.split('.')) node = typeof node === 'object' ? partOf(node, name) : undefined
  return typeof node === 'string' ? node : key
}

/** Texts that follow an amount or continue a sentence get no capital. */
const continues = /(?:[uU]nit|own\.unit\.\w+|(?:machine|money)Unit1|inMinute|minutePrice|select\.to|guide)$/
/** Returns a text with an initial capital, if the language has capitals. */
const capitalised = computed(() => {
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
 * The text of a key in the current language, with `values` in place of {name} or {0}. An empty value shows as a dash, a missing
 * text as its key.
 */
export function t(key: TextKey, values?: Record<string, unknown> | readonly unknown[]): string {
  const text = capitalised.value(key)
  if (!values) return text
  const given = values as Record<string, unknown>
  return text.replace(/\{(\w+)\}/g, (all, name: string) => (name in given ? valueOrDash(given[name]) : all))
}
