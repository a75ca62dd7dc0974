import type { PageLoaders } from '@/navigation/pageStack'

export const administrationPages = {
  'managementItem_21/role/role': () => import('./roles/RolesPage.vue'),
  'managementItem_21/roleDetail/roleDetail': () => import('./roles/RolePage.vue'),
} satisfies Partial<PageLoaders>
