/** The members of a stored record that hold something: the server has null, '' or [] where nobody has saved anything. */
export const partsOf = <Stored extends object>(stored: Stored | null | undefined): Partial<Stored> =>
  Object.fromEntries(
    Object.entries(stored ?? {}).filter(
      ([, part]) => part !== null && part !== '' && !(Array.isArray(part) && !part.length),
    ),
  ) as Partial<Stored>
