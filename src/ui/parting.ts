const beforeSyllable =
  /[aeiouàâéèêíóúаеёиоуыэюя](?=[^aeiouàâéèêíóúаеёиоуыэюяйьъ][aeiouàâéèêíóúаеёиоуыэюя]\p{L})|[бвгджзклмнпрстфхцчшщ](?=[бвгджзклмнпрстфхцчшщ][аеёиоуыэюя]\p{L})/giu

/** Lets a long word part between syllables. Not every browser knows where, and would give its last letter a line. */
export const parting = (text: string): string =>
  text.replace(/\p{L}{9,}/gu, word =>
    word.replace(beforeSyllable, (end, at: number) => (at > 3 ? `${end}\u00AD` : end)),
  )
