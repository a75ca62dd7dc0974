import type { MaterialRecord } from '@/api/advertising'
import { imgUrl } from '@/deployment'
import { sameId } from '@/domain/records'
import { showPictures, showVideo } from '@/ui/pictures/showPictures'

export const isVideo = ({ source_type }: MaterialRecord): boolean => sameId(source_type, 2)
export const addressOf = ({ source_path }: MaterialRecord): string => imgUrl + source_path

/** Plays a video, or enlarges a picture. The user can then swipe through `among`. */
export const showMaterial = (material: MaterialRecord, among: readonly MaterialRecord[]): Promise<void> =>
  isVideo(material) ? showVideo(addressOf(material)) : showPictures(among.map(addressOf), among.indexOf(material))
