export { locale, setLocale, t, type Locale, type TextKey } from './texts'
export { asIs, counted, labelled, labelOf, listed, phrase, placeOf, question } from './phrase'
