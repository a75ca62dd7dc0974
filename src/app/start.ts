import { createApp, type App } from 'vue'
import { setLocale, t } from '@/language'
import { langOptions } from '@/language/options'
import { entryPage, firstPages } from '@/navigation/firstPages'
import { createPageStack, entries, nav, type LoadedPage } from '@/navigation/pageStack'
import { phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { resumeSession } from '@/session/beginSession'
import { openCipher } from '@/session/cipher'
import { afterRender } from '@/ui/afterRender'
import { loadingOf, toast } from '@/ui/notice'
import AppFrame from './AppFrame.vue'
import { fileFailed, keepForOffline } from './builds'
import NoTexts from './NoTexts.vue'
import { takePayoutAccount } from './payoutAccount'
import { homePages } from '@/features/home/pages'
import { signInPages } from '@/features/signIn/pages'
import '@/ui/style.css'

const english = langOptions[1]

const firstLoaders = { ...signInPages, ...homePages }
async function fetchPage(address: string): Promise<LoadedPage | undefined> {
  if (!Object.hasOwn(firstPages, address)) return (await import('./pages')).loadPage(address)
  const first = address as keyof typeof firstPages
  return { ...(await firstLoaders[first]()), title: firstPages[first] }
}

/** Loads a page. Shows the loading indicator after half a second, unless the user has gone to another page. */
async function loadPage(address: string): Promise<LoadedPage | undefined> {
  const from = entries.at(-1)
  let endLoading = () => {}
  const timer = setTimeout(() => (endLoading = loadingOf(from)()), 500)
  function end() {
    clearTimeout(timer)
    endLoading()
  }
  from?.hidden.add(end)
  return fetchPage(address).finally(() => {
    from?.hidden.delete(end)
    end()
  })
}

/** Errors of preloaded files. They are ignored, since opening the page loads the file again. */
const preloadErrors = new Set<unknown>()
const ignorePreloadError = (error: unknown) => void preloadErrors.add(error)
const preloadPages = () => import('./pages').then(all => all.preloadPages(ignorePreloadError)).catch(ignorePreloadError)

async function pageFailed(path: string) {
  if (await fileFailed(path, path)) return
  toast(t('own.request.notLoaded'))
  if (!entries.length) await nav.redirect(entryPage) // the app was opened at that page
}

export async function startApp(place: Element): Promise<App> {
  phone.onReturn?.(takePayoutAccount)
  addEventListener('vite:preloadError', ({ payload }) =>
    // The timeout lets `ignorePreloadError` run first. An error is ignored only once: if a tap fails with the same one, the user
    // is told.
    setTimeout(() => preloadErrors.delete(payload) || void fileFailed(payload.message)),
  )
  agent.setLanguage(agent.language || english.value)
  const language = langOptions.find(option => option.value === agent.language) ?? english
  const texts = setLocale(language.key)

  await resumeSession().catch(() => undefined) // without a session the user signs in again
  const pages = createPageStack(
    loadPage,
    path => void pageFailed(path),
    () => Boolean(agent.agent_info.token),
  )
  const [{ status }] = await Promise.allSettled([texts, pages])
  const app = status === 'fulfilled' ? createApp(AppFrame) : createApp(NoTexts, { language })
  app.mount(place)

  void afterRender().then(() => {
    phone.lockPortrait()
    keepForOffline()
    if (status === 'rejected') return
    import('@/ui/form/typing').catch(() => undefined) // fields also work without it
    import('@/ui/atComputer').catch(() => undefined)
    import('./update').then(update => update.androidCheckUpload()).catch(() => undefined) // the next start asks again
    openCipher().catch(() => undefined) // signing in tries again
    if (entries.at(-1)?.address === entryPage) setTimeout(() => void preloadPages(), 300)
  })
  return app
}
