import { watch } from 'vue'
import { locale, t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/firstPages'
import { ask } from '@/ui/overlay/dialog'

/** Keeps the newest build that the server has, beside the one that is open. */
let look = (): void => undefined
/**
 * Keeps the build on the phone, with the texts of the language in use, and looks for a newer one at each start and whenever
 * the app is seen again. A newer one shows at the next start.
 */
export function keepForOffline(): void {
  const { serviceWorker } = navigator
  if (!import.meta.env.PROD || !serviceWorker) return
  const keep = () => serviceWorker.register(`./sw.js?lang=${locale.value}`, { updateViaCache: 'none' })
  const unlessRefused = () => undefined // then only without it
  watch(locale, () => void keep().catch(unlessRefused), { immediate: true })
  // Registered again: a browser forgets a worker whose first build did not come whole.
  look = () =>
    void keep()
      .then(kept => kept.update())
      .catch(unlessRefused)
  document.addEventListener('visibilitychange', () => document.hidden || look())
}

/** The file that starts a build; each build gives it another name. */
const startFile = /assets\/start-[\w-]+\.js/
/** Whether the server has the build that runs here; undefined when it doesn't answer. */
async function isCurrent(): Promise<boolean | undefined> {
  const reply = await fetch('./', { cache: 'no-store', signal: AbortSignal.timeout(5000) }).catch(() => undefined)
  const file = reply?.ok && startFile.exec(await reply.text())?.[0]
  return file ? document.querySelector(`script[src$="${file}"]`) !== null : undefined
}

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
  const current = await isCurrent()
  if (current === undefined || (current && !again)) return false
  if (!current) look() // or the new start would be the older build once more
  if (onlyEntry() && wantedPage) {
    const state = history.state as { startedFor?: string } | null
    if (state?.startedFor === wantedPage) return false // it did not help
    history.replaceState({ ...state, startedFor: wantedPage }, '', `#${wantedPage}`)
  } else if (!(await ask({ content: t(current ? 'own.request.startAnew' : 'pages.app.upgradeAppVersionTip') })))
    return true
  location.reload()
  return true
}
