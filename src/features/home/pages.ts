import type { PageLoaders } from '@/navigation/pageStack'

export const homePages = {
  'pages/index/index': () => import('./HomePage.vue'),
} satisfies Partial<PageLoaders>
