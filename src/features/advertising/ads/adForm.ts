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
import { byKind, byMembers, inParts } from '@/shared/page/merges'
import type { AdKind } from './adKind'

/** What an ad consists of, by the numbers under which the server keeps it. */
export const styles = { pictures: 1, videos: 2 } as const

/** What an ad shows, and where. */
export interface Content {
  style: number
  /** How many seconds each picture stays. */
  interval: string
  site: number
  /** The ids of its materials. */
  ids: readonly Id[]
}
/** What its materials are chosen for. */
export const materialUse = ({ style }: Content) => (style === styles.videos ? 'videoAd' : 'pictureAd')

const mergedParts = inParts<Content>({ ids: byMembers })
/** Pictures and videos have other places and ids. What the user adds stays out where a colleague has filled the last place. */
export const mergedContent = byKind<Content>(
  ({ style }) => style,
  (mine, base, theirs, onConflict) => {
    const content = mergedParts(mine, base, theirs, onConflict)
    const most = Math.max(materialUses[materialUse(content)].most, theirs.ids.length)
    if (content.ids.length <= most) return content
    onConflict()
    return { ...content, ids: content.ids.slice(0, most) } // his stand last
  },
)
/** An ad as its editor holds it. What only makes sense together is one field, so that half of it never changes alone. */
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

/** The places that take this style of ad. */
export const placesFor = (style: number, { places }: AdKind) =>
  places.filter(({ picturesOnly }) => !picturesOnly || style === styles.pictures)

/** Pictures instead of videos, or the other way round: the chosen ones go, and a place that doesn't take the new ones. */
export function withStyle(content: Content, style: number, kind: AdKind): Content {
  if (style === content.style) return content
  const places = placesFor(style, kind)
  const site = places.some(place => place.site === content.site) ? content.site : places[0]!.site
  return { style, interval: '', site, ids: [] }
}

/** The fields by which the server keeps it, beside its id, its owner and its kind. `materials` are the ids to be sent. */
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

/** What speaks against an ad with so many materials. `taken` are the priorities of the others. */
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
