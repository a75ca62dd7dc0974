export type FilterValue = string | number
/** What is chosen, by the key of its row; what is missing stands for all. */
export type Filter = Readonly<Partial<Record<string, FilterValue>>>

export interface FilterOption {
  value: FilterValue
  text: string
}
/** One of several; "all" stands first by itself. */
export interface OptionRow {
  key: string
  title: string
  /** Missing while nobody knows them, such as a list that got no reply; `read` asks for it when the drawer opens. */
  options?: readonly FilterOption[] | undefined
  read?: () => unknown
  /** A second column, whose rows hang on the choice in the first. */
  then?: { key: string; options: (value: FilterValue | undefined) => readonly FilterOption[] }
}
/** From one day or moment to another. */
export interface RangeRow {
  title: string
  kind: 'date' | 'dateMinute'
  from: string
  to: string
}
export type FilterRow = OptionRow | RangeRow

export const isInForce = (filter: Filter): boolean => Object.values(filter).some(value => value !== undefined)
