import type { PageLoaders } from '@/navigation/pageStack'

export const drinkPages = {
  'managementItem_5/machineChannel/mikeTeaChannel': () => import('./machine/MachineDrinksPage.vue'),
  'managementItem_5/machineChannel/coffeeChannel': () => import('./machine/MachineDrinksPage.vue'),
  'managementItem_5/channelDetail/mikeTeaDetail': () => import('./editor/MachineDrinkPage.vue'),
  'managementItem_5/channelDetail/coffeeDetail': () => import('./editor/MachineDrinkPage.vue'),
  'managementItem_5/machineChannel/collocateCargoWay': () => import('./mixes/MixesPage.vue'),
  'managementItem_5/channelDetail/iceCreamCol': () => import('./mixes/MixPage.vue'),
  'managementItem_5/channelDetail/cottonCandyCol': () => import('./mixes/MixPage.vue'),
} satisfies Partial<PageLoaders>
