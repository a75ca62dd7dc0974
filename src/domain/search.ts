/** Converts capitals, and the wide letters of Chinese and Japanese keyboards: ＣＯＬＡ becomes cola. */
const plain = (text: string) => text.normalize('NFKC').toLowerCase()

/** Whether a text or number contains the search text. */
export const matchesSearch = (value: unknown, words: string): boolean =>
  plain(String(value ?? '')).includes(plain(words))
