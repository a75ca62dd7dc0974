import type { TextKey } from '@/language'
import { t } from '@/language'
import { usePagePath } from '@/navigation/pageStack'
import type { PageAddress } from '@/navigation/pages'
import type { Grant } from '@/session/menuTable'

/** A place for ads, on a machine's screen or in the customers' mini-program. */
interface Place {
  /** The server's `advert_site`. */
  site: number
  name: () => string
  picturesOnly?: true
}
const place = (site: number, name: TextKey): Place => ({ site, name: () => t(name) })
const photoPlace = (number: number): Place => ({
  site: number + 3,
  name: () => t('own.advertisingPhotoDetail.photoPlace', [number]),
})

/** A kind of ads, with its own pages: ad plans (pictures or videos) or photo ads. */
export interface AdKind {
  /** The server's `advert_type`. */
  type: number
  editor: PageAddress
  /** `change`: to start and pause ads. */
  rights: Record<'add' | 'edit' | 'change' | 'remove', Grant>
  texts: Record<'name' | 'nameTip' | 'place' | 'add', TextKey>
  places: readonly Place[]
  hasVideos: boolean
  /** Several pictures need an interval. */
  needsInterval: boolean
  /** An ad keeps materials that were deleted from the library. */
  keepsMissing: boolean
  /** Shows the server's reason for a refusal. */
  tellsReason: boolean
}

export const adKinds = {
  plan: {
    type: 0,
    editor: 'managementItem_11/adDetail/adDetail',
    rights: {
      add: 'advertisementAdd',
      edit: 'advertisementEdit',
      change: 'advertisementList',
      remove: 'advertisementDelete',
    },
    texts: {
      name: 'pages.advertisement.name',
      nameTip: 'pages.advertisement.nameTip',
      place: 'pages.advertisement.putLoaction',
      add: 'pages.advertisement.addNewAds',
    },
    places: [
      place(1, 'pages.advertisement.placeTypeStandby'),
      place(2, 'pages.advertisement.placeTypeAppHomePage'),
      place(3, 'pages.advertisement.placeTypeAppMake'),
      { ...place(4, 'pages.advertisement.placeTypeAppletHomePage'), picturesOnly: true },
    ],
    hasVideos: true,
    needsInterval: true,
    keepsMissing: false,
    tellsReason: true,
  },
  photo: {
    type: 1,
    editor: 'managementItem_11/advertisingPhoto/advertisingPhotoDetail',
    // Photo ads have no rights of their own: access to the page of ad plans allows everything.
    rights: {
      add: 'advertisementList',
      edit: 'advertisementList',
      change: 'advertisementList',
      remove: 'advertisementList',
    },
    texts: {
      name: 'adPhoto.adName',
      nameTip: 'adPhoto.adNameTip',
      place: 'adPhoto.adPosition',
      add: 'adPhoto.addAdPhoto',
    },
    places: [1, 2, 3, 4].map(photoPlace),
    hasVideos: false,
    needsInterval: false,
    keepsMissing: true,
    tellsReason: false,
  },
} satisfies Record<string, AdKind>

export const useAdKind = (): AdKind =>
  usePagePath().startsWith('/managementItem_11/advertisingPhoto/') ? adKinds.photo : adKinds.plan
