import type { AdvertDetail } from '@/api/advertising'
import type { Id } from '@/api/records'
import { amountOf } from '@/domain/prices'
import {
  freeSchedule,
  readPriority,
  readSchedule,
  scheduleFault,
  storedSchedule,
  type Schedule,
} from '@/shared/campaign/schedule'
import { materialUses } from '@/shared/materials/pickMaterials'
import type { FormFaults } from '@/shared/page/formFault'
import { byKind, byIds, inParts } from '@/shared/page/merges'
import type { AdKind } from './adKind'

/** The server's numbers for `advert_style`. */
export const styles = { pictures: 1, videos: 2 } as const

/** The materials of an ad, and where they show. */
export interface Content {
  style: number
  /** Seconds for each picture. */
  interval: string
  /** The place, as the server's `advert_site`. */
  site: number
  ids: readonly Id[]
}
/** The key in `materialUses`, which says how many materials an ad may have. */
export const materialUse = ({ style }: Content) => (style === styles.videos ? 'videoAd' : 'pictureAd')

const mergedParts = inParts<Content>({ ids: byIds })
/** Merges two people's content, and drops materials over the limit. Pictures aren't merged with videos: one of them stays. */
export const mergedContent = byKind<Content>(
  ({ style }) => style,
  (mine, base, theirs, onConflict) => {
    const content = mergedParts(mine, base, theirs, onConflict)
    const most = Math.max(materialUses[materialUse(content)].most, theirs.ids.length)
    if (content.ids.length <= most) return content
    onConflict()
    return { ...content, ids: content.ids.slice(0, most) } // the last ones were added by the user
  },
)
/** Values that depend on each other share a field, to be merged together. */
export interface AdForm {
  name: string
  content: Content
  schedule: Schedule
  priority: number
  machines: readonly Id[]
}
export const blankAd = ({ places }: AdKind): AdForm => ({
  name: '',
  content: { style: styles.pictures, interval: '', site: places[0]!.site, ids: [] },
  schedule: freeSchedule(),
  priority: 1,
  machines: [],
})

export const readAd = (stored: AdvertDetail, { hasVideos }: AdKind): AdForm => ({
  name: stored.advert_title,
  content: {
    style: (hasVideos && Number(stored.advert_style)) || styles.pictures,
    interval: String(amountOf(stored.advert_banner_time)),
    site: Number(stored.advert_site),
    ids: stored.source_id,
  },
  schedule: readSchedule({
    firstDay: stored.advert_start_date,
    lastDay: stored.advert_end_date,
    start: stored.advert_start_time,
    end: stored.advert_end_time,
    cycle: stored.advert_cycle,
  }),
  priority: readPriority(stored.advert_first),
  machines: stored.machine_id,
})

export const placesFor = (style: number, { places }: AdKind) =>
  places.filter(({ picturesOnly }) => !picturesOnly || style === styles.pictures)

/** Switches between pictures and videos. Removes the materials, and replaces a place that doesn't fit. */
export function withStyle(content: Content, style: number, kind: AdKind): Content {
  if (style === content.style) return content
  const places = placesFor(style, kind)
  const site = places.some(place => place.site === content.site) ? content.site : places[0]!.site
  return { style, interval: '', site, ids: [] }
}

/** The server's fields, without id, owner and kind. `materials` replaces `content.ids`. */
export function storedAd({ name, content, schedule, priority, machines }: AdForm, materials: readonly Id[]) {
  const { firstDay, lastDay, start, end, cycle } = storedSchedule(schedule)
  return {
    advert_title: name,
    advert_style: content.style,
    advert_banner_time: content.style === styles.videos ? 0 : Number(content.interval),
    advert_site: content.site,
    advert_start_date: firstDay,
    advert_end_date: lastDay,
    advert_start_time: start,
    advert_end_time: end,
    advert_cycle: cycle,
    advert_first: priority,
    advert_machine_id: machines.join(),
    advert_source_id: materials.join(),
  }
}

/** The errors of an ad with `count` materials. `taken` are the priorities of other ads. */
export function adFaults(
  { name, content, schedule, priority, machines }: AdForm,
  { texts, needsInterval }: AdKind,
  { taken, count }: { taken: readonly unknown[]; count: number },
): FormFaults<keyof AdForm | 'days' | 'times' | 'weekdays' | 'materials' | 'interval'> {
  const seconds = Number(content.interval)
  const isNeeded = needsInterval && content.style === styles.pictures && count > 1
  return [
    !name && { at: 'name', text: texts.nameTip },
    scheduleFault(schedule),
    !machines.length && { at: 'machines', text: 'pages.advertisement.selectPutMachine' },
    !count && { at: 'materials', text: 'pages.advertisement.selectPutMaterials' },
    taken.map(Number).includes(priority) && { at: 'priority', text: 'pages.market.sequenceTip' },
    (seconds < 0 || (isNeeded && !seconds)) && {
      at: 'interval',
      text: 'pages.advertisement.pictureCarouselIntervalTip',
    },
  ]
}
