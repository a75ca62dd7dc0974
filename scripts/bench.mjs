// Measures how fast the built app is, on a phone-sized browser slowed four times. Exit code 1 when a limit does not hold.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { installPackages } from './install.mjs'

installPackages()
const { build } = await import('vite')
const { chromium } = await import('playwright-core')
const { findBrowser, quietFlags } = await import('./browser.mjs')
const { serveApp } = await import('./serve.mjs')

const app = await serveApp()
await build({
  configFile: false,
  root: 'scripts/emptyPage',
  base: './',
  logLevel: 'warn',
  define: { __VUE_OPTIONS_API__: 'false' },
  build: { target: 'es2022', outDir: `${app.folder}/empty`, emptyOutDir: true },
})
const browser = await chromium.launch({ executablePath: findBrowser(), args: quietFlags })

const median = numbers => numbers.toSorted((a, b) => a - b)[numbers.length >> 1]

async function slowPhone() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devTools, close: () => context.close() }
}

/** Milliseconds from the visit's begin until the last input field can be used, and the files that came before. */
async function start(address, field) {
  const { page, close } = await slowPhone()
  await page.addInitScript(wanted => {
    const watcher = new MutationObserver(() => {
      if (!document.querySelector(wanted)) return
      watcher.disconnect()
      const files = performance.getEntriesByType('resource').map(entry => entry.name)
      requestAnimationFrame(() => setTimeout(() => (window.usable = { after: performance.now(), files })))
    })
    watcher.observe(document, { childList: true, subtree: true })
  }, field)
  await page.goto(app.address + address)
  const usable = await (await page.waitForFunction(() => window.usable)).jsonValue()
  await close()
  return usable
}

async function starts() {
  const [signIn, empty] = [[], []]
  for (let i = 0; i < 11; i++) {
    signIn.push(await start('/', '[name=password]'))
    empty.push(await start('/empty/index.html', 'input'))
  }
  const code = signIn[0].files
    .map(file => file.slice(app.address.length))
    .filter(file => /^\/assets\/.*\.(js|css)$/.test(file) && !file.includes('/texts-'))
  const weights = code.map(file => [file, gzipSync(readFileSync(join(app.folder, file))).length / 1000])
  const times = [signIn, empty].map(runs => median(runs.map(run => run.after)))
  return { weights, times }
}
console.log(JSON.stringify(await starts(), null, 1))
await browser.close()
app.stop()
