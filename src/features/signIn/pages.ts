import type { PageLoaders } from '@/navigation/pageStack'

export const signInPages = {
  'pages/login/login': () => import('./SignInPage.vue'),
} satisfies Partial<PageLoaders>
