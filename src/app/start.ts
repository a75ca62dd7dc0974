import { createApp, type App } from 'vue'
import { setLocale, t } from '@/language'
import { langOptions } from '@/language/options'
import { createPageStack, entries, nav } from '@/navigation/pageStack'
import { entryPage, pages } from '@/navigation/pages'
import { phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { store } from '@/session/store'
import { toast } from '@/ui/notice'
import AppFrame from './AppFrame.vue'
import { keepForOffline, startNewerBuild } from './builds'
import { pageLoaders, preloadPages } from './pages'
import { takePayoutAccount } from './payoutAccount'
import '@/ui/style.css'

const english = 2

/** A visit may begin at any page's address, but only a signed-in user gets to see the page. */
function openSession() {
  const { token, account_level, identity } = agent.agent_info
  const address = location.hash.replace(/^#\/?|\?.*/gs, '')
  if (address === entryPage || !Object.hasOwn(pages, address)) return
  if (!token) return history.replaceState(history.state, '', `#/${entryPage}`)
  // What the sign-in page would set.
  store.setAccountLevel(account_level ?? 1)
  agent.agent_info.identity = account_level === 4 ? 4 : identity
}

/** Until the page shows and can be used. */
const drawn = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))

async function pageFailed(address: string) {
  if (await startNewerBuild(address)) return
  toast(t('own.request.failed'))
  if (!entries.length) await nav.redirect(entryPage) // the visit began at that page
}

export async function startApp(place: Element): Promise<App> {
  phone.lockPortrait()
  phone.onReturn?.(takePayoutAccount)
  const language = agent.language || english
  agent.setLanguage(language)
  const texts = setLocale(langOptions.find(option => option.value === language)?.key ?? 'en')

  openSession()
  const router = createPageStack(pageLoaders, address => void pageFailed(address))
  const app = createApp(AppFrame).use(router)
  await Promise.allSettled([texts, router.isReady()])
  app.mount(place)

  void drawn().then(() => {
    void import('./update').then(update => update.androidCheckUpload())
    keepForOffline()
    if (entries.at(-1)?.address === entryPage) setTimeout(preloadPages, 300)
  })
  return app
}
