/*
 * Loads each page of this feature on demand, by its path.
 */
import type { PageLoaders } from '@/navigation/pageStack'

export const managementPages = {
  'pages/management/management': () => import('./ManagementPage.vue'),
  'pages/sign/sign': () => import('./SignPage.vue'),
} satisfies Partial<PageLoaders>
