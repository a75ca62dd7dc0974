import { computed } from 'vue'
import { locale } from '@/language'
import { langOptions } from '@/language/options'

/**
 * Three tiles in languages without spaces, whose labels are short, and two in others. Fewer if the user has set large text: phones
 * then enlarge the letters, or make the page narrower.
 */
export const tilesPerRow = computed(() => {
  const most = langOptions.find(({ key }) => key === locale.value)?.blanks === 'nothing' ? 3 : 2
  return Math.max(
    1,
    Math.round((most * Math.min(15, innerWidth / 21)) / parseFloat(getComputedStyle(document.body).fontSize)),
  )
})
