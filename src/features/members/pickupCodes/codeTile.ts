import type { Id } from '@/api/records'
import type { TileFace } from '@/shared/lanes/laneFace'

/** A lane or a drink that can be selected for a code. */
export interface CodeTile {
  /** The name of its lane, or the id of its drink. */
  id: Id
  face: TileFace
  /** Undefined if it can never be selected. */
  marked: boolean | undefined
  locked: boolean
  turn: () => void
}
