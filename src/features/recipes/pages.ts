import type { PageLoaders } from '@/navigation/pageStack'

export const recipePages = {
  'managementItem_20/cloudRecipe/cloudRecipe': () => import('./library/CloudPlansPage.vue'),
  'managementItem_20/myRecipe/myRecipe': () => import('./library/OwnPlansPage.vue'),
  'managementItem_20/addRecipe/addRecipe': () => import('./library/NewPlanPage.vue'),
  'managementItem_20/cloudChannelDetail/cloudChannelDetail': () => import('./lane/CloudLanePage.vue'),
  'managementItem_20/channelDetail/channelDetail': () => import('./lane/PlanLanePage.vue'),
  'managementItem_20/cloudChannelDetail/cloudColDetail': () => import('./drink/CloudDrinkPage.vue'),
  'managementItem_20/cloudChannelDetail/cloudCoffeeDetail': () => import('./drink/CloudDrinkPage.vue'),
  'managementItem_20/channelDetail/colDetail': () => import('./drink/PlanDrinkPage.vue'),
  'managementItem_20/channelDetail/coffeeColDetail': () => import('./drink/PlanDrinkPage.vue'),
  'managementItem_20/cloudRecipe/cloudChannel': () => import('./plan/CloudPlanPage.vue'),
  'managementItem_20/myRecipe/myChannel': () => import('./plan/PlanPage.vue'),
} satisfies Partial<PageLoaders>
