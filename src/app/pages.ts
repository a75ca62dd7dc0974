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

/** Which file draws which page; the compiler names a page that has none. */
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

/** A page with its title; undefined for an address that no page has. */
export async function loadPage(address: string): Promise<LoadedPage | undefined> {
  if (!Object.hasOwn(pages, address)) return undefined
  const known = address as PageAddress
  return { ...(await pageLoaders[known]()), title: pages[known] }
}

/** Groups of pages that are fetched while the user signs in; the editor of goods descriptions is as large as all of them. */
const early = /^managementItem_(1|2|3|5|12|14|15)\/(?!editor|preview)/

/**
 * Fetches the pages that most users open first, so they open at once: one after another, since on a slow network whoever signs in
 * meanwhile would wait for all of them. `failed` hears why one did not come: who opens its page hears that by itself.
 */
export async function preloadPages(failed: (error: unknown) => void): Promise<void> {
  const loaders = Object.entries(pageLoaders) as [PageAddress, () => Promise<unknown>][]
  for (const [address, load] of loaders) if (early.test(address)) await load().catch(failed)
}
