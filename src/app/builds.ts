import { watch } from 'vue'
import { locale, t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/firstPages'
import { hasUnsaved } from '@/navigation/unsaved'
import { tabMemory } from '@/platform/storage'
import { loadingOf, toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'

/** Has the phone keep the newest build that the server has, beside the one that is open. */
let look = async (): Promise<void> => undefined
/**
 * Keeps the build on the phone, with the texts of the language in use, and looks for a newer one at each start and whenever
 * the app is seen again. A newer one shows at the next start.
 */
export function keepForOffline(): void {
  const { serviceWorker } = navigator
  if (!import.meta.env.PROD || !serviceWorker) return
  serviceWorker.controller?.postMessage('started')
  const keep = () => serviceWorker.register(`./sw.js?lang=${locale.value}`, { updateViaCache: 'none' })
  const unlessRefused = () => undefined // then only without it
  watch(locale, () => void keep().catch(unlessRefused))
  /** Until what was found lies on the phone, or did not come whole. */
  async function update() {
    const kept = await keep() // again: a browser forgets a worker whose first build did not come whole
    await kept.update()
    const newer = kept.installing
    if (newer) await new Promise(resolve => newer.addEventListener('statechange', resolve, { once: true }))
    else (kept.waiting ?? kept.active)?.postMessage('looked')
  }
  let looking: Promise<void> | undefined
  look = () =>
    (looking ??= update()
      .catch(unlessRefused)
      .finally(() => (looking = undefined)))
  document.addEventListener('visibilitychange', () => document.hidden || void look())
  void look()
}

/**
 * What the first page of the server's build needs, in the language in use, each with its hash; first the script that starts it,
 * which has another name in each build. Empty when the server doesn't answer.
 */
async function served(): Promise<(readonly [file: string, integrity: string])[]> {
  const reply = await fetch('./', { cache: 'no-store', signal: AbortSignal.timeout(5000) }).catch(() => undefined)
  const page = reply?.ok ? await reply.text() : ''
  return [...page.matchAll(/"\.\/(assets\/(?:texts-(\w+)-)?[^"]+)" integrity="([^"]+)/g)].flatMap(
    ([, file = '', texts = locale.value, integrity = '']) =>
      texts === locale.value ? [[file, integrity] as const] : [],
  )
}
/** Past the browser's cache, which keeps half a file for as long as the server allows. */
const fetchAnew = async (file: string, integrity = '') =>
  (await fetch(file, { cache: 'reload', integrity, signal: AbortSignal.timeout(20_000) })).arrayBuffer()

/** What has come whole needn't come again at each look. */
const whole = new Set<string>()
/** Whether the next start opens the server's build. Where the phone keeps none, it does as soon as its first page is there whole. */
async function isServedNext(): Promise<boolean> {
  const files = await served()
  if (!files[0]) return false
  const kept = 'caches' in window ? await caches.match('./').catch(() => undefined) : undefined // some phones allow no storage
  if (kept) return (await kept.text()).includes(files[0][0])
  const missing = files.filter(([file]) => !whole.has(file))
  const fetched = await Promise.allSettled(
    missing.map(([file, integrity]) => fetchAnew(file, integrity).then(() => whole.add(file))),
  )
  return fetched.every(({ status }) => status === 'fulfilled')
}
/** For when one of the open build's files came half or empty: the next start has them whole. */
async function fetchAllAnew(): Promise<void> {
  const files = performance.getEntriesByType('resource').filter(({ name }) => /\/assets\/[^/]+\.(js|css)$/.test(name))
  await Promise.allSettled(files.map(({ name }) => fetchAnew(name)))
}
/** Waits until a new start opens the build that the server has; `isCurrent`: the one that is open. */
async function canStartAnew(isCurrent: boolean): Promise<boolean> {
  const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
  const end = Date.now() + 60_000
  let isReady = await isServedNext()
  while (!isReady && Date.now() < end) {
    void look()
    await new Promise(resolve => setTimeout(resolve, 1000))
    isReady = await isServedNext()
  }
  if (isReady && isCurrent) await fetchAllAnew()
  endLoading()
  return isReady
}

/** Starts the app anew once the user has agreed: the browser needn't ask him, too. */
export function startAnew(start = (): void => location.reload()): void {
  onbeforeunload = null
  start()
}
// Whoever closes the window or loads it anew would lose what he has typed.
onbeforeunload = event => void (hasUnsaved() && event.preventDefault())

const onlyEntry = () => entries.every(({ address }) => address === entryPage)
const failedBefore = new Set<string>()
/** Several files may fail at once: whether one has before, the page that could not be opened, and what the user hears of it. */
let again = false
let wantedPage: string | undefined
let telling: Promise<boolean> | undefined
/**
 * For a file that could not be had. The server may have another build by now, and some browsers never ask again for a file that
 * failed once. Then only a new start helps. It takes what was typed, so the user decides; when nothing but the sign-in page is
 * open and another page was `wanted`, it comes by itself, at that page. Resolves with whether the user has heard of it.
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
  const [[file] = []] = await served()
  const isCurrent = Boolean(document.querySelector(`script[src$="${file}"]`))
  if (!file) return false
  const isAlone = onlyEntry() && wantedPage
  if (isCurrent && !again) {
    if (isAlone) void fetchAllAnew() // who is signed in begins with that page, and may just open the app again
    return false
  }
  if (isAlone && Date.now() - Number(tabMemory.read('startedAnew')) < 60_000) return false // it did not help
  if (!isAlone) {
    const newer = hasUnsaved() || onlyEntry() ? 'own.request.updateLoses' : 'pages.app.upgradeAppVersionTip'
    if (!(await ask({ content: t(isCurrent ? 'own.request.startAnew' : newer) }))) return true
  }
  if (await canStartAnew(isCurrent)) {
    if (isAlone) {
      tabMemory.write('startedAnew', Date.now())
      history.replaceState(history.state, '', `#${wantedPage}`)
    }
    startAnew()
  } else toast(t('own.request.notYet'), { duration: 4000 })
  return true
}
