import { computed, ref, watch } from 'vue'
import { getMaterialList, type MaterialRecord } from '@/api/advertising'
import { sameId } from '@/domain/records'
import { onPageShow } from '@/navigation/pageStack'
import { useWholeList } from '@/shared/page/useWholeList'

const pageSize = 12

/** The pictures or the videos of the library, in pages. Opens on the page of the first material that `opensAt` accepts. */
export function useMaterials(video: () => boolean, opensAt: (material: MaterialRecord) => boolean = () => false) {
  const { all: materials, isRead, scroll, reload } = useWholeList({ load: () => getMaterialList() })
  onPageShow(() => void reload())

  const all = computed(() => materials.value.filter(({ source_type }) => sameId(source_type, video() ? 2 : 1)))
  const chosen = ref(0)
  watch(all, () => (chosen.value = Math.max(0, Math.floor(all.value.findIndex(opensAt) / pageSize))), { once: true })
  const pages = computed(() => Math.ceil(all.value.length / pageSize))
  /** The current page, from 0. If the last page was emptied, the page before it. */
  const page = computed({
    get: () => Math.max(0, Math.min(chosen.value, pages.value - 1)),
    set: to => void (chosen.value = to),
  })
  const start = computed(() => page.value * pageSize)
  return {
    all,
    /** Whether the library has loaded, and is empty. */
    isEmpty: () => isRead.value && !materials.value.length,
    pages,
    page,
    /** The position of the page's first material. */
    start,
    shown: computed(() => all.value.slice(start.value, start.value + pageSize)),
    reload,
    scroll,
  }
}
export type Materials = ReturnType<typeof useMaterials>
