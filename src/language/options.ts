/**
 * The interface languages: `value` is stored, `key` names the pack. `blanks` says between what the language writes them,
 * `colon` is the one behind a label. `offline` and `again` show when the pack itself can't be loaded.
 */
export const langOptions = [
  { name: '中文', value: 1, key: 'zh', blanks: 'nothing', colon: '：', offline: '没有网络', again: '重试' },
  { name: 'English', value: 2, key: 'en', blanks: 'words', colon: ': ', offline: 'No connection', again: 'Try again' },
  {
    name: 'ภาษาไทย',
    value: 3,
    key: 'th',
    blanks: 'scripts',
    colon: ': ',
    offline: 'ไม่มีการเชื่อมต่อ',
    again: 'ลองอีกครั้ง',
  },
  {
    name: 'Français',
    value: 4,
    key: 'fr',
    blanks: 'words',
    colon: '\u00a0: ',
    offline: 'Pas de connexion',
    again: 'Réessayer',
  },
  {
    name: 'Français 1',
    value: 5,
    key: 'fr_1',
    blanks: 'words',
    colon: '\u00a0: ',
    offline: 'Pas de connexion',
    again: 'Réessayer',
  },
  { name: 'Russian', value: 6, key: 'ru', blanks: 'words', colon: ': ', offline: 'Нет сети', again: 'Повторить' },
  {
    name: '日语',
    value: 7,
    key: 'ja',
    blanks: 'nothing',
    colon: '：',
    offline: '接続できません',
    again: '再試行',
  },
  { name: 'Spanish', value: 8, key: 'es', blanks: 'words', colon: ': ', offline: 'Sin conexión', again: 'Reintentar' },
] as const
export type Locale = (typeof langOptions)[number]['key']
