import type { LoadedPage, PageLoaders } from '@/navigation/pageStack'
import { pages, type PageAddress } from '@/navigation/pages'
import { accountPages } from '@/features/account/pages'
import { administrationPages } from '@/features/administration/pages'
import { advertisingPages } from '@/features/advertising/pages'
import { drinkPages } from '@/features/drinks/pages'
import { goodsPages } from '@/features/goods/pages'
import { homePages } from '@/features/home/pages'
import { lanePages } from '@/features/lanes/pages'
import { machinePages } from '@/features/machines/pages'
import { managementPages } from '@/features/management/pages'
import { marketingPages } from '@/features/marketing/pages'
import { memberPages } from '@/features/members/pages'
import { merchantPages } from '@/features/merchant/pages'
import { orderPages } from '@/features/orders/pages'
import { recipePages } from '@/features/recipes/pages'
import { signInPages } from '@/features/signIn/pages'
import { statisticsPages } from '@/features/statistics/pages'

/** The loader of each page. A missing one is a compile error. */
export const pageLoaders: PageLoaders = {
  ...signInPages,
  ...homePages,
  ...managementPages,
  ...machinePages,
  ...lanePages,
  ...goodsPages,
  ...statisticsPages,
  ...orderPages,
  ...memberPages,
  ...recipePages,
  ...drinkPages,
  ...marketingPages,
  ...advertisingPages,
  ...accountPages,
  ...merchantPages,
  ...administrationPages,
}

/** Loads a page with its title. Undefined for an unknown address. */
export async function loadPage(address: string): Promise<LoadedPage | undefined> {
  if (!Object.hasOwn(pages, address)) return undefined
  const known = address as PageAddress
  return { ...(await pageLoaders[known]()), title: pages[known] }
}

/** Pages to preload while the user signs in. The editor of goods descriptions and its preview are too large. */
const early = /^managementItem_(1|2|3|5|12|14|15)\/(?!editor|preview)/

/**
 * Preloads the pages that most users open first, one at a time: otherwise, signing in on a slow network would have to wait for all
 * of them. `failed` receives the errors.
 */
export async function preloadPages(failed: (error: unknown) => void): Promise<void> {
  const loaders = Object.entries(pageLoaders) as [PageAddress, () => Promise<unknown>][]
  for (const [address, load] of loaders) if (early.test(address)) await load().catch(failed)
}
