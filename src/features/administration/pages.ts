import type { PageLoaders } from '@/navigation/pageStack'

export const administrationPages = {
  'managementItem_14/messageReminder/messageReminder': () => import('./messages/MessagesPage.vue'),
  'managementItem_14/messageSettings/messageSettings': () => import('./notifications/NotificationsPage.vue'),
  'managementItem_21/role/role': () => import('./roles/RolesPage.vue'),
  'managementItem_21/roleDetail/roleDetail': () => import('./roles/RolePage.vue'),
  'managementItem_17/service/service': () => import('./contacts/ContactsPage.vue'),
  'managementItem_17/serviceDetail/serviceDetail': () => import('./contacts/ContactPage.vue'),
  'managementItem_21/accountNum/accountNum': () => import('./accounts/AccountsPage.vue'),
  'managementItem_21/accountNumDetail/accountNumDetail': () => import('./accounts/AccountPage.vue'),
} satisfies Partial<PageLoaders>
