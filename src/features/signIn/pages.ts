import type { PageLoaders } from '@/navigation/pageStack'
import SignInPage from './SignInPage.vue'

// A first visit starts with this page, so its code is part of the entry file.
export const signInPages = {
  'pages/login/login': async () => ({ default: SignInPage }),
} satisfies Partial<PageLoaders>
