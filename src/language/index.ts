export { locale, setLocale, t, type Locale, type TextKey } from './texts'
export { asIs, labelled, labelOf, phrase, question } from './phrase'
