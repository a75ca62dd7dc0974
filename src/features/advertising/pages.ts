import type { PageLoaders } from '@/navigation/pageStack'

export const advertisingPages = {
  'managementItem_11/sourceMaterial/sourceMaterial': () => import('./materials/MaterialsPage.vue'),
  'managementItem_11/sourceMaterial/materialExample': () => import('./materials/MaterialExamplePage.vue'),
} satisfies Partial<PageLoaders>
