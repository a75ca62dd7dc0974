import { computed } from 'vue'
import { getMaterialList } from '@/api/advertising'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'
import type { Face } from '@/ui/face'
import type { Content } from './adForm'
import type { AdKind } from './adKind'

/** The materials of an ad: its record has only their ids, the library what they look like. */
export function useAdMaterials(content: () => Content, { keepsMissing }: AdKind) {
  const library = useReading(() => getMaterialList(), { keeps: true })
  const face = computed((): Face => {
    if (content().chosen) return 'ready'
    return library.failed.value ? 'failed' : library.face.value
  })
  const found = computed(() => {
    const { ids, chosen } = content()
    return chosen ?? (library.value.value ?? []).filter(({ source_id }) => ids.some(id => sameId(id, source_id)))
  })
  return {
    face,
    found,
    /** How many the ad has. */
    count: computed(() => (!keepsMissing && face.value === 'ready' && found.value.length) || content().ids.length),
    /** As long as the library was not read, or is empty, nobody knows what has left it: the ids go back as they came. */
    toSave: (): readonly Id[] =>
      keepsMissing || face.value !== 'ready' || library.reading.value || !found.value.length
        ? content().ids
        : found.value.map(({ source_id }) => source_id),
    readLibrary: library.read,
  }
}
