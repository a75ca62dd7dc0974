import { computed, ref } from 'vue'
import { getMaterialList, type MaterialRecord } from '@/api/advertising'
import { orNone } from '@/api/operation'
import { onPageShow } from '@/navigation/pageStack'
import { isVideo } from '@/shared/materials/showMaterial'
import { useRecord } from '@/shared/page/useRecord'

const pageSize = 12

/**
 * The pictures or the videos of the library, which comes whole and is cut into pages here. It opens on the first one that
 * `begins`, if there is any.
 */
export function useMaterials(video: () => boolean, begins: (material: MaterialRecord) => boolean = () => false) {
  const chosen = ref<number>()
  const { value, read, scroll } = useRecord(
    () => orNone(getMaterialList(), []),
    () => (chosen.value ??= Math.max(0, Math.floor(all.value.findIndex(begins) / pageSize))),
  )
  onPageShow(() => void read())

  const all = computed(() => (value.value ?? []).filter(material => isVideo(material) === video()))
  const pages = computed(() => Math.ceil(all.value.length / pageSize))
  /** Where the last page has been emptied, the one before it. */
  const page = computed({
    get: () => Math.max(0, Math.min(chosen.value ?? 0, pages.value - 1)),
    set: to => void (chosen.value = to),
  })
  const start = computed(() => page.value * pageSize)
  return {
    all,
    pages,
    /** From 0. */
    page,
    /** The position of the first one that shows. */
    start,
    shown: computed(() => all.value.slice(start.value, start.value + pageSize)),
    read,
    scroll,
  }
}
export type Materials = ReturnType<typeof useMaterials>
