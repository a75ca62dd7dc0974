import type { Id } from '@/api/records'
import type { TileFace } from '@/shared/lanes/laneFace'

/** A lane or a drink that can be marked for a code. */
export interface CodeTile {
  /** Of its lane or its drink. */
  id: Id
  face: TileFace
  /** Undefined: it can never be marked. */
  marked: boolean | undefined
  locked: boolean
  turn: () => void
}
