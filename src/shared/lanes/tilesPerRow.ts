import { computed } from 'vue'
import { locale } from '@/language'
import { langOptions } from '@/language/options'

/** Three, or two where labels are long: where words stand without blanks between them, a few signs say much. */
export const tilesPerRow = computed(() =>
  langOptions.find(({ key }) => key === locale.value)?.blanks === 'nothing' ? 3 : 2,
)
