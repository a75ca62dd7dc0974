/**
 * The interface languages: `value` is stored, `key` names the pack. `blanks` says between what the language writes them,
 * `colon` is the one behind a label, and `verbLast` where "delete the group" reads "the group delete".
 */
export const langOptions = [
  { name: '中文', value: 1, key: 'zh', blanks: 'nothing', colon: '：' },
  { name: 'English', value: 2, key: 'en', blanks: 'words', colon: ': ' },
  { name: 'ภาษาไทย', value: 3, key: 'th', blanks: 'scripts', colon: ': ' },
  { name: 'Français', value: 4, key: 'fr', blanks: 'words', colon: '\u00a0: ' },
  { name: 'Français 1', value: 5, key: 'fr_1', blanks: 'words', colon: '\u00a0: ' },
  { name: 'Russian', value: 6, key: 'ru', blanks: 'words', colon: ': ' },
  { name: '日语', value: 7, key: 'ja', blanks: 'nothing', colon: '：', verbLast: true },
  { name: 'Spanish', value: 8, key: 'es', blanks: 'words', colon: ': ' },
] as const
export type Locale = (typeof langOptions)[number]['key']
