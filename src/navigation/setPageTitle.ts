import { inject, watchEffect } from 'vue'
import { t, type TextKey } from '@/language'
import { entryKey } from './pageStack'

/** Puts a text of the catalogue in the page's bar, in the language that shows. */
export function setPageTitle(pageTitle: TextKey | (() => string)): void {
  const page = inject(entryKey)!
  watchEffect(() => (page.title.value = typeof pageTitle === 'function' ? pageTitle() : t(pageTitle)))
}
