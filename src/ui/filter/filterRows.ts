export type FilterValue = string | number
/** The selected values by key. A missing one means "all". */
export type Filter = Readonly<Partial<Record<string, FilterValue>>>

export interface FilterOption {
  value: FilterValue
  text: string
}
/** A choice between "all" and the `options`. */
export interface OptionRow {
  key: string
  title: string
  /** Undefined until they are loaded, which `read` does when the drawer opens. */
  options?: readonly FilterOption[] | undefined
  read?: () => unknown
  /** A second column, which depends on the first. */
  then?: { key: string; options: (value: FilterValue | undefined) => readonly FilterOption[] }
}
export interface RangeRow {
  title: string
  kind: 'date' | 'dateMinute'
  /** The filter's keys for both ends. */
  from: string
  to: string
}
export type FilterRow = OptionRow | RangeRow

export const isFilterActive = (filter: Filter): boolean => Object.values(filter).some(value => value !== undefined)
