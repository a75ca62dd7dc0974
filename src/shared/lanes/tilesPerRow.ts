import { computed } from 'vue'
import { locale } from '@/language'
import { langOptions } from '@/language/options'

/**
 * Three tiles in languages without spaces, whose labels are short, otherwise two. Fewer with large text: some phones then enlarge
 * the letters, others narrow the page.
 */
export const tilesPerRow = computed(() => {
  const most = langOptions.find(({ key }) => key === locale.value)?.blanks === 'nothing' ? 3 : 2
  return Math.max(
    1,
    Math.round((most * Math.min(15, innerWidth / 21)) / parseFloat(getComputedStyle(document.body).fontSize)),
  )
})
