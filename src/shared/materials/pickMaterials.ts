import type { MaterialRecord } from '@/api/advertising'
import type { Id } from '@/api/records'
import type { TextKey } from '@/language'
import { definePicker } from '../page/definePicker'

interface Use {
  video: boolean
  /** How many of them it takes, and what is said of more. */
  most: number
  tooMany: TextKey
  /** From so many on nothing else can be marked. */
  strict?: true
}
/** What materials are chosen for. */
export const materialUses: Record<'pictureAd' | 'videoAd' | 'push' | 'paymentCode', Use> = {
  pictureAd: { video: false, most: 12, tooMany: 'pages.advertisement.selectImgTip1' },
  videoAd: { video: true, most: 5, tooMany: 'pages.advertisement.selectVideoTip' },
  push: { video: false, most: 1, tooMany: 'pages.advertisement.selectImgTip', strict: true },
  paymentCode: { video: false, most: 1, tooMany: 'pages.advertisement.selectImgTip' },
}

interface Given {
  use: keyof typeof materialUses
  /** The ids of those that are chosen already. One that has left the library since is no longer chosen. */
  chosen: readonly Id[]
}

const picker = definePicker<Given, readonly MaterialRecord[]>(
  '/managementItem_11/sourceMaterial/sourceMaterial?select=1',
)

/**
 * Lets the user choose pictures or videos of the library; gives them in its order, at least one, or undefined when there is no other
 * choice.
 */
export async function pickMaterials(given: Given): Promise<readonly MaterialRecord[] | undefined> {
  const materials = await picker.pick(given)
  const before = new Set(given.chosen.map(String))
  const isSame = materials?.length === before.size && materials.every(({ source_id }) => before.has(String(source_id)))
  return isSame ? undefined : materials
}
/** For the page on which they are chosen. */
export const useMaterialPick = picker.useGiven
