/**
 * The interface languages. To add one, begin with a row here: `npm test` then reports every missing file and text.
 *
 * - `value` is stored on the phone, `key` is the name of the language's files in `own/` and `packs/`.
 * - `blanks`: where the language has spaces. 'words': between words. 'scripts': only between its own and other scripts. 'nothing':
 *   nowhere.
 * - `marks` and `colon`: its punctuation, for `phrase.ts`.
 * - `failed` and `again`: the message and the button if the texts fail to load.
 */
export const langOptions = [
  {
    name: '中文',
    value: 1,
    key: 'zh',
    blanks: 'nothing',
    colon: '：',
    marks: 'Chinese',
    failed: '加载失败',
    again: '重试',
  },
  {
    name: 'English',
    value: 2,
    key: 'en',
    blanks: 'words',
    colon: ': ',
    marks: 'western',
    failed: 'Could not load',
    again: 'Try again',
  },
  {
    name: 'ภาษาไทย',
    value: 3,
    key: 'th',
    blanks: 'scripts',
    colon: ': ',
    marks: 'western',
    failed: 'โหลดไม่สำเร็จ',
    again: 'ลองอีกครั้ง',
  },
  {
    name: 'Français',
    value: 4,
    key: 'fr',
    blanks: 'words',
    colon: '\u00a0: ',
    marks: 'western',
    failed: 'Échec du chargement',
    again: 'Réessayer',
  },
  {
    name: 'Français 1',
    value: 5,
    key: 'fr_1',
    blanks: 'words',
    colon: '\u00a0: ',
    marks: 'western',
    failed: 'Échec du chargement',
    again: 'Réessayer',
  },
  {
    name: 'Russian',
    value: 6,
    key: 'ru',
    blanks: 'words',
    colon: ': ',
    marks: 'western',
    failed: 'Не удалось загрузить',
    again: 'Повторить',
  },
  {
    name: '日语',
    value: 7,
    key: 'ja',
    blanks: 'nothing',
    colon: '：',
    marks: 'Japanese',
    failed: '読み込めませんでした',
    again: '再試行',
  },
  {
    name: 'Spanish',
    value: 8,
    key: 'es',
    blanks: 'words',
    colon: ': ',
    marks: 'western',
    failed: 'No se pudo cargar',
    again: 'Reintentar',
  },
] as const
export type Locale = (typeof langOptions)[number]['key']
