import { computed } from 'vue'
import { locale } from '@/language'
import { langOptions } from '@/language/options'

/**
 * Three, or two where labels are long: where words stand without blanks between them, a few signs say much. Fewer, where
 * the phone shows large text: by larger letters, or by a page that is as much narrower.
 */
export const tilesPerRow = computed(() => {
  const most = langOptions.find(({ key }) => key === locale.value)?.blanks === 'nothing' ? 3 : 2
  return Math.max(
    1,
    Math.round((most * Math.min(15, innerWidth / 21)) / parseFloat(getComputedStyle(document.body).fontSize)),
  )
})
