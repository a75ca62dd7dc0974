/** ＣＯＬＡ, as keyboards for Chinese and Japanese write it, is cola. */
const plain = (text: string) => text.normalize('NFKC').toLowerCase()

/** Whether a text or a number holds what was searched for, be it in capitals or in full width. */
export const mentions = (value: unknown, words: string): boolean => plain(String(value ?? '')).includes(plain(words))
