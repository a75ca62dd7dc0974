/** The interface languages: `value` is stored, `key` names the pack. */
export const langOptions = [
  { name: '中文', value: 1, key: 'zh' },
  { name: 'English', value: 2, key: 'en' },
  { name: 'ภาษาไทย', value: 3, key: 'th' },
  { name: 'Français', value: 4, key: 'fr' },
  { name: 'Français 1', value: 5, key: 'fr_1' },
  { name: 'Russian', value: 6, key: 'ru' },
  { name: '日语', value: 7, key: 'ja' },
  { name: 'Spanish', value: 8, key: 'es' },
] as const
export type Locale = (typeof langOptions)[number]['key']
