import { isNothing } from '@/api/oddReplies'

/** The members of a stored record that hold something: nobody has saved the others yet. */
export const partsOf = <Stored extends object>(stored: Stored | null | undefined): Partial<Stored> =>
  Object.fromEntries(Object.entries(stored ?? {}).filter(([, part]) => !isNothing(part))) as Partial<Stored>
