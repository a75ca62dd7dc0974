import { isRecord } from '@/domain/records'
import type { QueryReader } from '@/navigation/query'

/** The reports, by their numbers in the address. */
export const reportKinds = {
  revenue: 0,
  community: 1,
  communityProfit: 2,
  place: 3,
  placeProfit: 4,
  temperature: 5,
} as const
type ReportKind = (typeof reportKinds)[keyof typeof reportKinds]

/** A row in which the user selects an option, such as a place. `ids[i]` belongs to `labels[i]`. */
export interface ReportRow {
  title: string
  labels: readonly string[]
  ids: readonly string[]
}
export interface WantedReport {
  kind: ReportKind
  rows: readonly ReportRow[]
  /** For the temperature report. */
  machine_code: string
}

const texts = (value: unknown) => (Array.isArray(value) ? value.map(one => String(one ?? '')) : [])
/** The id fields of the revenue report's three rows. Other reports have one row, with `ids`. */
const idNames = ['machine_ids', 'place_ids', 'group_ids']

/** The report that the address asks for. Undefined for an invalid address. */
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
