import type { MaterialRecord } from '@/api/advertising'
import type { Id } from '@/api/records'
import type { TextKey } from '@/language'
import { definePicker } from '../page/definePicker'

interface Use {
  video: boolean
  /** The most materials, and the message for more. */
  most: number
  tooMany: TextKey
  /** No more than `most` can be selected. By default, the user learns of the limit when he confirms. */
  strict?: true
}
/** The purposes for which materials are picked. */
export const materialUses: Record<'pictureAd' | 'videoAd' | 'push' | 'paymentCode', Use> = {
  pictureAd: { video: false, most: 12, tooMany: 'pages.advertisement.selectImgTip1' },
  videoAd: { video: true, most: 5, tooMany: 'pages.advertisement.selectVideoTip' },
  push: { video: false, most: 1, tooMany: 'pages.advertisement.selectImgTip', strict: true },
  paymentCode: { video: false, most: 1, tooMany: 'pages.advertisement.selectImgTip' },
}

interface Given {
  use: keyof typeof materialUses
  /** The current choice. Deleted materials are dropped. */
  chosen: readonly Id[]
}

const picker = definePicker<Given, readonly MaterialRecord[]>(
  '/managementItem_11/sourceMaterial/sourceMaterial?select=1',
)

/**
 * Lets the user pick pictures or videos. Resolves with them in the library's order, or with undefined if the choice is unchanged.
 */
export async function pickMaterials(given: Given): Promise<readonly MaterialRecord[] | undefined> {
  const materials = await picker.pick(given)
  const before = new Set(given.chosen.map(String))
  const isSame = materials?.length === before.size && materials.every(({ source_id }) => before.has(String(source_id)))
  return isSame ? undefined : materials
}
/** For the picker's page. */
export const useMaterialPick = picker.useGiven
