import { isRecord } from '@/domain/records'
import type { QueryReader } from '@/navigation/query'

/** The kinds of reports, by the numbers that other pages send. */
export const reportKinds = {
  revenue: 0,
  community: 1,
  communityProfit: 2,
  place: 3,
  placeProfit: 4,
  temperature: 5,
} as const
type ReportKind = (typeof reportKinds)[keyof typeof reportKinds]

/** A choice that narrows the report; each label has its id at the same position. */
export interface ReportRow {
  title: string
  labels: readonly string[]
  ids: readonly string[]
}
export interface WantedReport {
  kind: ReportKind
  rows: readonly ReportRow[]
  /** Of the temperature report. */
  machine_code: string
}

const texts = (value: unknown) => (Array.isArray(value) ? value.map(one => String(one ?? '')) : [])
/** Under which names the rows of the revenue report carry their ids; all others have one row. */
const idNames = ['machine_ids', 'place_ids', 'group_ids']

/** What the page's address asks for; undefined when that is no report. */
export function wantedReport(query: QueryReader): WantedReport | undefined {
  const filter = query.json<{ reportType?: unknown; one?: unknown }>('filter')
  const number = filter ? Number(filter.reportType) : query.number('reportType')
  const kind = Object.values(reportKinds).find(one => one === number)
  const machine_code = query.text('machine_code') ?? ''
  if (kind === reportKinds.temperature) return machine_code ? { kind, rows: [], machine_code } : undefined

  const given = Array.isArray(filter?.one) ? filter.one.filter(isRecord) : []
  if (kind === undefined || !given.length) return undefined
  const rows = given.map((row, i) => ({
    title: String(row.title ?? ''),
    labels: texts(row.drawerPicker),
    ids: texts(row[kind === reportKinds.revenue ? idNames[i]! : 'ids']),
  }))
  return { kind, rows, machine_code }
}
