import type { PageLoaders } from '@/navigation/pageStack'
import SignInPage from './SignInPage.vue'

// The app starts with this page, so its code is part of the entry file.
export const signInPages = {
  'pages/login/login': async () => ({ default: SignInPage }),
} satisfies Partial<PageLoaders>
