import { watch } from 'vue'
import { locale, t } from '@/language'
import { entries } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/firstPages'
import { ask } from '@/ui/overlay/dialog'

/**
 * Keeps the build on the phone, with the texts of the language in use, and looks for a newer one at each start and whenever
 * the app is seen again. A newer one shows at the next start.
 */
export function keepForOffline(): void {
  const { serviceWorker } = navigator
  if (!import.meta.env.PROD || !serviceWorker) return
  let kept: Promise<ServiceWorkerRegistration | undefined>
  const keep = (language: string) => {
    kept = serviceWorker.register(`./sw.js?lang=${language}`, { updateViaCache: 'none' }).catch(() => undefined) // then only without it
  }
  watch(locale, keep, { immediate: true })
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void kept.then(registration => registration?.update()).catch(() => undefined)
  })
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
let asking = false
/**
 * For a file that could not be had. The server may have another build by now, and some browsers never ask again for a file that
 * failed once. Then only a new start helps. It takes what was typed, so the user decides; with nothing but the sign-in page open
 * it comes by itself, at the page that was wanted. Resolves with whether it does.
 */
export async function fileFailed(file: string, wanted?: string): Promise<boolean> {
  if (asking || onlyEntry() !== Boolean(wanted)) return false
  const again = failedBefore.has(file)
  failedBefore.add(file)
  const current = await isCurrent()
  if (current === undefined || (current && !again)) return false
  if (onlyEntry()) {
    const state = history.state as { startedFor?: string } | null
    if (state?.startedFor === wanted) return false // it did not help
    history.replaceState({ ...state, startedFor: wanted }, '', `#${wanted}`)
  } else {
    asking = true
    const agreed = await ask({ content: t(current ? 'own.request.startAnew' : 'pages.app.upgradeAppVersionTip') })
    asking = false
    if (!agreed) return false
  }
  location.reload()
  return true
}
