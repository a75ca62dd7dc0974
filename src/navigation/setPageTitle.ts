import { inject, watchEffect } from 'vue'
import { phrase, type TextKey } from '@/language'
import { entryKey } from './pageStack'

/** For a page whose title depends on what it shows: takes the place of the title that stands beside its address. */
export function setPageTitle(pageTitle: TextKey | (() => string)): void {
  const page = inject(entryKey)!
  watchEffect(() => (page.title.value = typeof pageTitle === 'function' ? pageTitle() : phrase(pageTitle)))
}
