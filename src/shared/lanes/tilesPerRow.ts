import { computed } from 'vue'
import { locale } from '@/language'
import { langOptions } from '@/language/options'

/**
 * Three in languages without blanks, whose labels are short, otherwise two. Fewer if the phone shows large text, by larger letters
 * or a narrower page.
 */
export const tilesPerRow = computed(() => {
  const most = langOptions.find(({ key }) => key === locale.value)?.blanks === 'nothing' ? 3 : 2
  return Math.max(
    1,
    Math.round((most * Math.min(15, innerWidth / 21)) / parseFloat(getComputedStyle(document.body).fontSize)),
  )
})
