import { inject, watchEffect } from 'vue'
import { phrase, type TextKey } from '@/language'
import { entryKey } from './pageStack'

/** Replaces the title given in `pages.ts`, for a page whose title depends on its record. */
export function setPageTitle(pageTitle: TextKey | (() => string)): void {
  const page = inject(entryKey)!
  watchEffect(() => (page.title.value = typeof pageTitle === 'function' ? pageTitle() : phrase(pageTitle)))
}
