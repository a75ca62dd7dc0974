import { createApp, type App } from 'vue'
import { langOptions, setLocale, t } from '@/language'
import { createPageStack, entries } from '@/navigation/pageStack'
import { entryPage, pages } from '@/navigation/pages'
import { phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { store } from '@/session/store'
import { toast } from '@/ui/notice'
import AppFrame from './AppFrame.vue'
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

export async function startApp(place: Element): Promise<App> {
  phone.lockPortrait()
  phone.onReturn?.(takePayoutAccount)
  const language = agent.language || english
  agent.setLanguage(language)
  const texts = setLocale(langOptions.find(option => option.value === language)?.key ?? 'en')

  openSession()
  const router = createPageStack(pageLoaders, () => toast(t('own.request.failed')))
  const app = createApp(AppFrame).use(router)
  await Promise.allSettled([texts, router.isReady()])
  app.mount(place)

  void import('./update').then(update => update.androidCheckUpload())
  if (entries.at(-1)?.address === entryPage) setTimeout(preloadPages, 300) // once the sign-in page can be used
  return app
}
