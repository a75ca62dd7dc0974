import { isNothing } from '@/api/oddReplies'

/** The fields of a stored record that aren't empty. The others were never saved. */
export const partsOf = <Stored extends object>(stored: Stored | null | undefined): Partial<Stored> =>
  Object.fromEntries(Object.entries(stored ?? {}).filter(([, part]) => !isNothing(part))) as Partial<Stored>
