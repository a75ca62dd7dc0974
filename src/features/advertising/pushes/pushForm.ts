import type { MaterialRecord, ProductPushDetail } from '@/api/advertising'
import type { CollocationRecord } from '@/api/drinks'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { freeSchedule, readPriority, readSchedule, storedSchedule, type Schedule } from '@/shared/campaign/schedule'

/** A machine and one of its drinks; '' if missing. One form field, since they change together. */
export interface Target {
  machine: Id
  /** The machine's code. Missing for the stored machine. */
  code?: string
  /** The drink's `coll_goods_id`. */
  drink: Id
  /** The drinks of the stored machine. */
  drinks: readonly CollocationRecord[]
}
/** A push advertises a drink on the screen of a machine. */
export interface PushForm {
  name: string
  schedule: Schedule
  priority: number
  /** At most one. */
  pictures: readonly MaterialRecord[]
  target: Target
}
export const blankPush = (): PushForm => ({
  name: '',
  schedule: freeSchedule(),
  priority: 1,
  pictures: [],
  target: { machine: '', drink: '', drinks: [] },
})

const hasPicture = ({ picture_source_id }: ProductPushDetail) =>
  Boolean(picture_source_id) && !sameId(picture_source_id, 0)

export const readPush = (stored: ProductPushDetail, drinks: readonly CollocationRecord[]): PushForm => ({
  name: stored.picture_title,
  schedule: readSchedule({
    firstDay: stored.picture_start_date,
    lastDay: stored.picture_end_date,
    start: stored.picture_start_time,
    end: stored.picture_end_time,
    cycle: stored.picture_cycle,
  }),
  priority: readPriority(stored.picture_first),
  pictures: hasPicture(stored)
    ? [{ source_id: stored.picture_source_id, source_type: 1, source_path: stored.url_path || '' }]
    : [],
  target: { machine: stored.picture_machine_id ?? '', drink: stored.picture_goods_id ?? '', drinks },
})

/** The server's fields, without id and owner. */
export function storedPush({ name, schedule, priority, pictures, target }: PushForm) {
  const { firstDay, lastDay, start, end, cycle } = storedSchedule(schedule)
  return {
    picture_title: name,
    picture_start_date: firstDay,
    picture_end_date: lastDay,
    picture_start_time: start,
    picture_end_time: end,
    picture_cycle: cycle,
    picture_first: priority,
    picture_machine_id: target.machine,
    picture_goods_id: target.drink,
    picture_source_id: pictures.map(({ source_id }) => source_id).join(),
  }
}
