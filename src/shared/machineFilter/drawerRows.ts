/** A filter of the drawer: one of its texts can be chosen. */
export interface PickRow {
  title: string
  /** The texts, "all" first. */
  drawerPicker: readonly string[]
  /** "place" marks the row whose choice the drawer reports at once. */
  key?: string
}

/** The filter by machine family and model. */
export interface KindRow {
  title: string
  /** The families; the position is the family's code. */
  drawerPickerOne: readonly string[]
  /** The models while no family is chosen. */
  drawerPickerTwo: readonly string[]
}

/** The code of the chosen family and the position in its model column; 0 is all. */
export type ChosenKind = readonly [family: number, model: number]

/** What the drawer reports of a row. */
export interface ChosenRow {
  title: string
  /** The position of the chosen text. */
  index: number
  /** The row's key, or ''. */
  key: string
  titleDetail: string
}
/** What it reports last, where it has a row of family and model. */
export interface ChosenKindRow {
  title: string
  index: ChosenKind
  titleDetail: [family: [string], model: [string]]
}
export type DrawerResult = readonly (ChosenRow | ChosenKindRow)[]
