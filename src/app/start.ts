import { createApp, type App } from 'vue'
import { setLocale, t } from '@/language'
import { langOptions } from '@/language/options'
import { createPageStack, entries, nav } from '@/navigation/pageStack'
import { entryPage, pages } from '@/navigation/pages'
import { phone } from '@/platform/phone'
import { agent, resumeAgent } from '@/session/agent'
import { openCipher } from '@/session/cipher'
import { store } from '@/session/store'
import { drawn } from '@/ui/drawn'
import { toast } from '@/ui/notice'
import AppFrame from './AppFrame.vue'
import { keepForOffline, startNewerBuild } from './builds'
import { pageLoaders, preloadPages } from './pages'
import { takePayoutAccount } from './payoutAccount'
import '@/ui/style.css'

const english = 2

/** A visit may begin at any page's address, but only a signed-in user gets to see the page. */
function openSession() {
  const { token, account_level, identity, account_id } = agent.agent_info
  const address = location.hash.replace(/^#\/?|\?.*/gs, '')
  if (address === entryPage || !Object.hasOwn(pages, address)) return
  if (!token) return history.replaceState(history.state, '', `#/${entryPage}`)
  // What the sign-in page would set.
  store.setAccountLevel(account_level ?? 1)
  Object.assign(agent.agent_info, { identity: account_level === 4 ? 4 : identity, account_id: account_id || 0 })
}

async function pageFailed(path: string) {
  if (await startNewerBuild(path)) return
  toast(t('own.request.failed'))
  if (!entries.length) await nav.redirect(entryPage) // the visit began at that page
}

export async function startApp(place: Element): Promise<App> {
  phone.lockPortrait()
  phone.onReturn?.(takePayoutAccount)
  const language = agent.language || english
  agent.setLanguage(language)
  const texts = setLocale(langOptions.find(option => option.value === language)?.key ?? 'en')

  await resumeAgent().catch(() => undefined) // then the user signs in again
  openSession()
  await Promise.allSettled([texts, createPageStack(pageLoaders, path => void pageFailed(path))])
  const app = createApp(AppFrame)
  app.mount(place)

  void drawn().then(() => {
    void import('./update').then(update => update.androidCheckUpload())
    keepForOffline()
    openCipher().catch(() => undefined) // signing in tries again
    if (entries.at(-1)?.address === entryPage) setTimeout(preloadPages, 300)
  })
  return app
}
