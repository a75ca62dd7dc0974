import type { Id } from '@/api/records'
import type { TileContent } from '@/shared/lanes/laneTile'

/** A lane or a drink on the page that creates a pick-up code. */
export interface CodeTile {
  /** The lane's internal number, or the drink's id. */
  id: Id
  content: TileContent
  /** Undefined if it can never be selected. */
  marked: boolean | undefined
  locked: boolean
  toggle: () => void
}
