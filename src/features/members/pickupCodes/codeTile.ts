import type { TileFace } from '@/shared/lanes/laneFace'

/** A lane or a drink that can be marked for a code. */
export interface CodeTile {
  face: TileFace
  /** Undefined: it can never be marked. */
  marked: boolean | undefined
  locked: boolean
  turn: () => void
}
