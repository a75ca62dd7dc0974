import type { PageLoaders } from '@/navigation/pageStack'
import SignInPage from './SignInPage.vue'

// The app starts here: the page comes with the start itself and not in a file of its own.
export const signInPages = {
  'pages/login/login': async () => ({ default: SignInPage }),
} satisfies Partial<PageLoaders>
