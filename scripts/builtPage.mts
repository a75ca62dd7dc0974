import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'
import { langOptions } from '../src/language/options.ts'

const hashOf = (content: string | Uint8Array) => createHash('sha256').update(content).digest('base64')

/** The last rule of every style sheet, which proves that it is complete. */
const styleEnd = '.style-end{}'

/**
 * Reloads incomplete files, since browsers keep them in their cache. Then restarts the page, but only once for each file:
 * `window.name` remembers these files, even if the browser allows no storage. A style sheet that the app loads later is replaced
 * without a restart.
 */
const reloadIncomplete = `const beginAnew = file => {
      if (window.name.includes(file)) return
      window.name += file
      location.reload()
    }
    addEventListener('error', ({ target: { integrity, rel, src, href = src } }) => {
      if (integrity) fetch(href, { cache: 'reload', integrity }).then(() => rel === 'modulepreload' || beginAnew(href), () => {})
    }, true)
    document.addEventListener('load', event => {
      const { target: link, isTrusted } = event
      if (!isTrusted || link.rel !== 'stylesheet' || link.integrity) return
      const { cssRules } = link.sheet
      if (cssRules[cssRules.length - 1]?.selectorText === '.style-end') return
      event.stopImmediatePropagation()
      fetch(link.href, { cache: 'reload' }).then(reply => reply.text()).then(text => {
        if (!text.endsWith('${styleEnd}')) return 'error'
        document.head.append(Object.assign(document.createElement('style'), { textContent: text }))
        return 'load'
      }).catch(() => 'error').then(outcome => link.dispatchEvent(new Event(outcome)))
    }, true)`

/**
 * Preloads the texts of the stored language, by default English. If they are incomplete, reloads them, and restarts the app unless
 * it already shows a page.
 */
const preloadTexts = (texts: Record<string, string>) => {
  const files = Object.fromEntries(langOptions.map(({ value, key }) => [value, `./${texts[key]}`]))
  return `const files = ${JSON.stringify(files)}, texts = files[localStorage.lang] ?? files[2]
    const read = file => import(file).then(all => Object.keys(all)[0] ?? Promise.reject())
    read(texts).catch(() => fetch(texts, { cache: 'reload' })
      .then(() => read(texts + '#')) // a browser never imports the same address twice
      .then(() => document.querySelector('.page') || beginAnew(texts))).catch(() => {})`
}

/**
 * Prevents clickjacking: stops the page in another site's frame. A policy inside the page can't forbid frames, and not every web
 * server sends one.
 */
const unlessFramed = (script: string) =>
  `{ let framed; try { top.location.href } catch { framed = true }
    if (framed) { stop(); document.documentElement.innerHTML = '<a href="./" target="_blank">tolvo</a>' } else { ${script} } }`

/** A script, and all scripts and styles that it needs. */
const withNeeds = (chunk: Rolldown.OutputChunk, chunks: Rolldown.OutputChunk[]): string[] => [
  chunk.fileName,
  ...(chunk.viteMetadata?.importedCss ?? []),
  ...chunks.filter(({ fileName }) => chunk.imports.includes(fileName)).flatMap(needed => withNeeds(needed, chunks)),
]

/**
 * Adds a content security policy, preloaded texts and a service worker to the built app. During development, the policy would
 * forbid the scripts that Vite adds to the page.
 */
export function builtPage(policy: (script: string) => string): Plugin {
  let texts: Record<string, string> = {}
  return {
    name: 'built-page',
    apply: 'build',
    enforce: 'post',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const chunks = Object.values(bundle ?? {}).filter(file => file.type === 'chunk')
        texts = Object.fromEntries(
          chunks.filter(({ name }) => name.startsWith('texts-')).map(({ name, fileName }) => [name.slice(6), fileName]),
        )
        const script = unlessFramed(`${reloadIncomplete}; ${preloadTexts(texts)}`)
        const attrs = { 'http-equiv': 'Content-Security-Policy', content: policy(`'sha256-${hashOf(script)}'`) }
        const named = (part: string) => chunks.find(({ name }) => name === part)!
        const cipher = named('cipher').fileName // reads a stored session
        const ahead = { rel: 'modulepreload', crossorigin: true, href: `./${cipher}` }
        const later = [...withNeeds(named('home'), chunks), ...Object.values(texts)].filter(
          file => !html.includes(file),
        )
        const links = later.map(file => ({ tag: 'link', attrs: { href: `./${file}` } }))
        return {
          html: html.replace('<title>', `<script>${script}</script>\n    <title>`),
          tags: [
            { tag: 'meta', attrs, injectTo: 'head-prepend' },
            { tag: 'link', attrs: ahead, injectTo: 'head' },
            // Lists the other files that a start may need, without loading them: the app checks whether the server has them.
            { tag: 'template', children: links, injectTo: 'body' },
          ],
        }
      },
    },
    closeBundle() {
      if (!process.env.DEPLOYMENT)
        this.environment.logger.info(
          "This build is for the stand-in: it has the example's keys, which are public. DEPLOYMENT names the settings for a platform.",
        )
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        // Tells browsers that know this line to compile all functions in advance.
        for (const file of Object.values(bundle))
          if (file.type === 'chunk' && file.name === 'start') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`

        for (const file of Object.values(bundle))
          if (file.type === 'asset' && file.fileName.endsWith('.css')) file.source = `${String(file.source)}${styleEnd}`

        const built = Object.values(bundle).filter(({ fileName }) => fileName.startsWith('assets/'))
        const sums = Object.fromEntries(
          built.map(file => [file.fileName, hashOf(file.type === 'chunk' ? file.code : file.source)]),
        )
        const page = bundle['index.html']
        if (page?.type !== 'asset') return
        const start: string[] = []
        // Browsers refuse an incomplete file if they know its `integrity`.
        page.source = String(page.source).replace(/(?:src|href)="\.\/(assets\/[^"]+)"/g, (link, file: string) => {
          if (!Object.values(texts).includes(file)) start.push(file)
          return `${link} integrity="sha256-${sums[file]}"`
        })
        // The page's hash identifies the build.
        const kept = { build: hashOf(page.source), start, texts, sums }
        const source = readFileSync('src/app/serviceWorker.js', 'utf8')
        this.emitFile({ type: 'asset', fileName: 'sw.js', source: source.replace('__FILES__', JSON.stringify(kept)) })
      },
    },
  }
}
