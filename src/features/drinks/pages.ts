import type { PageLoaders } from '@/navigation/pageStack'

export const drinkPages = {
  'managementItem_5/channelDetail/mikeTeaDetail': () => import('./editor/MachineDrinkPage.vue'),
  'managementItem_5/channelDetail/coffeeDetail': () => import('./editor/MachineDrinkPage.vue'),
} satisfies Partial<PageLoaders>
