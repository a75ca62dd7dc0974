import { shallowRef } from 'vue'
import { getCityData } from '@/api/account'
import { get_adapay_open, get_adapay_pro } from '@/api/merchant'
import { mapped, type Answer } from '@/api/operation'

export interface Region {
  text: string
  children?: readonly Region[]
}

/** A list of regions. Loads once for the whole app, and again after a failure. */
function regionList(load: () => Promise<Answer<readonly Region[]>>) {
  const tree = shallowRef<readonly Region[]>([])
  let asked: Promise<boolean> | undefined
  async function ask() {
    const answer = await load()
    if (answer.ok) tree.value = answer.value
    if (!tree.value.length) asked = undefined
    return tree.value.length > 0
  }
  return {
    tree,
    /** Resolves with whether the list has loaded. */
    read: () => (asked ??= ask()),
  }
}
export type RegionList = ReturnType<typeof regionList>

/** All of the mainland: province, city, area. */
export const mainlandRegions = regionList(async () => {
  const [provinces, cities, areas] = await Promise.all([getCityData.province(), getCityData.city(), getCityData.area()])
  if (!cities.ok) return cities
  if (!areas.ok) return areas
  return mapped(provinces, all =>
    all.map(({ label }, province) => ({
      text: label,
      children: (cities.value[province] ?? []).map(({ label }, city) => ({
        text: label,
        children: (areas.value[province]?.[city] ?? []).map(({ label }) => ({ text: label })),
      })),
    })),
  )
})

/** The aggregated-payment provider's regions for bank accounts: province, city. */
export const accountRegions = regionList(async () =>
  mapped(await get_adapay_open(), all =>
    all.map(({ title, cities }) => ({ text: title, children: (cities ?? []).map(({ title }) => ({ text: title })) })),
  ),
)

/** The same provider's regions for businesses: province, city and, in some cities, district. */
export const businessRegions = regionList(async () => {
  const below = (items: object = {}): readonly Region[] =>
    Object.entries(items).map(([text, place]) => ({
      text,
      children: below((place as { items?: object } | undefined)?.items),
    }))
  return mapped(await get_adapay_pro(), below)
})
