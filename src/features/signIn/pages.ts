import type { PageLoaders } from '@/navigation/pageStack'
import SignInPage from './SignInPage.vue'

// The app starts here, so this page is part of the entry file.
export const signInPages = {
  'pages/login/login': async () => ({ default: SignInPage }),
} satisfies Partial<PageLoaders>
