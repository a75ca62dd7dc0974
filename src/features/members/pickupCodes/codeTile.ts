import type { Id } from '@/api/records'
import type { TileContent } from '@/shared/lanes/laneTile'

/** A lane or a drink that can be selected for a code. */
export interface CodeTile {
  /** The name of its lane, or the id of its drink. */
  id: Id
  content: TileContent
  /** Undefined if it can never be selected. */
  marked: boolean | undefined
  locked: boolean
  toggle: () => void
}
