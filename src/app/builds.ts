import { watch } from 'vue'
import { locale, t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/firstPages'
import { hasUnsaved } from '@/navigation/unsaved'
import { tabMemory } from '@/platform/storage'
import { loadingOf, toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'

/** `keepForOffline` replaces this by a function that stores the server's newest build on the phone. */
let updateStoredBuild = async (): Promise<void> => undefined
/** Registers the service worker. At each start, and whenever the app becomes visible, stores a newer build for the next start. */
export function keepForOffline(): void {
  const { serviceWorker } = navigator
  if (!import.meta.env.PROD || !serviceWorker) return
  serviceWorker.controller?.postMessage('started') // so the worker knows that the stored build runs
  const keep = () => serviceWorker.register(`./sw.js?lang=${locale.value}`, { updateViaCache: 'none' })
  const ignoreError = () => undefined // the app also runs without a service worker
  watch(locale, () => void keep().catch(ignoreError))
  /** Checks for a newer build. If there is one, waits until it is stored or has failed. */
  async function update() {
    const kept = await keep() // registers each time, since a browser forgets a worker whose first installation has failed
    await kept.update()
    const newer = kept.installing
    if (newer) await new Promise(resolve => newer.addEventListener('statechange', resolve, { once: true }))
    else (kept.waiting ?? kept.active)?.postMessage('looked') // the worker retries a build that didn't fit on the phone
  }
  let looking: Promise<void> | undefined
  updateStoredBuild = () =>
    (looking ??= update()
      .catch(ignoreError)
      .finally(() => (looking = undefined)))
  document.addEventListener('visibilitychange', () => document.hidden || void updateStoredBuild())
  void updateStoredBuild()
}

/**
 * The files that the server's build loads at a start in the current language, with their hashes. The first one is the start script,
 * whose name identifies the build. Empty without a reply.
 */
async function servedFiles(): Promise<(readonly [file: string, integrity: string])[]> {
  const reply = await fetch('./', { cache: 'no-store', signal: AbortSignal.timeout(5000) }).catch(() => undefined)
  const page = reply?.ok ? await reply.text() : ''
  return [...page.matchAll(/"\.\/(assets\/(?:texts-(\w+)-)?[^"]+)" integrity="([^"]+)/g)].flatMap(
    ([, file = '', texts = locale.value, integrity = '']) =>
      texts === locale.value ? [[file, integrity] as const] : [],
  )
}
/** Loads a file from the server, and replaces the browser's cached copy, which may be incomplete. */
const fetchAnew = async (file: string, integrity = '') =>
  (await fetch(file, { cache: 'reload', integrity, signal: AbortSignal.timeout(20_000) })).arrayBuffer()

/** Files that were loaded whole, so the next check skips them. */
const whole = new Set<string>()
/**
 * Whether the next start opens the server's build. If the phone has a stored build, that must be the server's. If not, all files
 * that the start needs must load.
 */
async function isServedNext(): Promise<boolean> {
  const files = await servedFiles()
  if (!files[0]) return false
  const kept = 'caches' in window ? await caches.match('./').catch(() => undefined) : undefined // some phones allow no storage
  if (kept) return (await kept.text()).includes(files[0][0])
  const missing = files.filter(([file]) => !whole.has(file))
  const fetched = await Promise.allSettled(
    missing.map(([file, integrity]) => fetchAnew(file, integrity).then(() => whole.add(file))),
  )
  return fetched.every(({ status }) => status === 'fulfilled')
}
/** Replaces the open build's files in the browser's cache. */
async function fetchAllAnew(): Promise<void> {
  const files = performance.getEntriesByType('resource').filter(({ name }) => /\/assets\/[^/]+\.(js|css)$/.test(name))
  await Promise.allSettled(files.map(({ name }) => fetchAnew(name)))
}
/** Waits up to a minute until a restart would open the server's build. `isCurrent`: that build is open, but lacks a file. */
async function waitForNextBuild(isCurrent: boolean): Promise<boolean> {
  const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
  const end = Date.now() + 60_000
  let isReady = await isServedNext()
  while (!isReady && Date.now() < end) {
    void updateStoredBuild()
    await new Promise(resolve => setTimeout(resolve, 1000))
    isReady = await isServedNext()
  }
  if (isReady && isCurrent) await fetchAllAnew()
  endLoading()
  return isReady
}

/** Restarts the app without the browser's question about unsaved input. */
export function restart(start = (): void => location.reload()): void {
  onbeforeunload = null
  start()
}
// The browser asks before it discards unsaved input.
onbeforeunload = event => void (hasUnsaved() && event.preventDefault())

const onlyEntry = () => entries.every(({ address }) => address === entryPage)
const failedBefore = new Set<string>()
/**
 * Files that fail together share one message. `again`: one of them has failed before. `wantedPage`: the page that couldn't open.
 */
let again = false
let wantedPage: string | undefined
let telling: Promise<boolean> | undefined
/**
 * Call when a file of the app has failed to load. Offers a restart if the server has another build, or if the file fails a second
 * time: some browsers never request it again. If only the sign-in page is open, restarts at the `wanted` page without asking.
 * Resolves with false if the caller must tell the user.
 */
export function fileFailed(file: string, wanted?: string): Promise<boolean> {
  again ||= failedBefore.has(file)
  failedBefore.add(file)
  wantedPage = wanted ?? wantedPage
  telling ??= tell().finally(() => {
    again = false
    telling = wantedPage = undefined
  })
  return telling
}
async function tell(): Promise<boolean> {
  const [[file] = []] = await servedFiles()
  const isCurrent = Boolean(document.querySelector(`script[src$="${file}"]`))
  if (!file) return false
  const isAlone = onlyEntry() && wantedPage
  if (isCurrent && !again) {
    if (isAlone) void fetchAllAnew() // so that the page opens if the user just reopens the app
    return false
  }
  if (isAlone && Date.now() - Number(tabMemory.read('startedAnew')) < 60_000) return false // the last restart didn't help
  if (!isAlone) {
    const newer = hasUnsaved() || onlyEntry() ? 'own.request.updateLoses' : 'pages.app.upgradeAppVersionTip'
    if (!(await ask({ content: t(isCurrent ? 'own.request.startAnew' : newer) }))) return true
  }
  if (await waitForNextBuild(isCurrent)) {
    if (isAlone) {
      tabMemory.write('startedAnew', Date.now())
      history.replaceState(history.state, '', `#${wantedPage}`)
    }
    restart()
  } else toast(t('own.request.notYet'), { duration: 4000 })
  return true
}
