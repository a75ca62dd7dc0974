import { watch } from 'vue'
import { locale } from '@/language'

/** Keeps the start of the built app on the phone, with the texts of the language in use, for a start without a network. */
export function keepForOffline(): void {
  if (!import.meta.env.PROD) return
  const keep = (language: string) =>
    navigator.serviceWorker?.register(`./sw.js?lang=${language}`).catch(() => undefined) // then only without it
  watch(locale, keep, { immediate: true })
}

/** The file that starts a build; each build gives it another name. */
const startFile = /assets\/start-[\w-]+\.js/

/**
 * For a page whose file can't be loaded: when the server has another build by now, the app starts anew in that one, at
 * that page. Resolves with whether it does.
 */
export async function startNewerBuild(address: string): Promise<boolean> {
  const page = await fetch('./', { cache: 'no-store', signal: AbortSignal.timeout(5000) }).then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  const file = startFile.exec(page)?.[0]
  if (!file || document.querySelector(`script[src$="${file}"]`)) return false
  history.replaceState(null, '', `#${address}`)
  location.reload()
  return true
}
