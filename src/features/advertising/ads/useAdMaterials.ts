import { computed, shallowRef } from 'vue'
import { getMaterialList, type MaterialRecord } from '@/api/advertising'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'
import type { Face } from '@/ui/face'
import type { AdKind } from './adKind'

/** The materials of an ad: its record has only their ids, the library what they look like. */
export function useAdMaterials(ids: () => readonly Id[], { keepsMissing }: AdKind) {
  const library = useReading(() => getMaterialList(), { keeps: true, again: byItself => readLibrary(byItself) })
  /** Those that the user has chosen, until the library has come again. */
  const chosen = shallowRef<readonly MaterialRecord[]>([])
  /** Until then a photo ad's go back as they came. */
  let isChosenHere = false
  function choose(materials: readonly MaterialRecord[]) {
    chosen.value = materials
    isChosenHere = true
  }
  async function readLibrary(byItself?: boolean) {
    const before = chosen.value
    if ((await library.read(byItself)) && chosen.value === before) chosen.value = []
  }
  const among = (materials: readonly MaterialRecord[]) =>
    materials.filter(({ source_id }) => ids().some(id => sameId(id, source_id)))

  const isChosen = computed(() => among(chosen.value).length === ids().length)
  const face = computed((): Face => {
    if (isChosen.value) return 'ready'
    return library.failed.value ? 'failed' : library.face.value
  })
  const found = computed(() => among(isChosen.value ? chosen.value : (library.value.value ?? [])))

  /** In the library's order, in which they are chosen; those that have left it come last, or not at all. */
  function inOrder(): readonly Id[] {
    const known = found.value.map(({ source_id }) => source_id)
    return keepsMissing ? [...known, ...ids().filter(id => !known.some(one => sameId(one, id)))] : known
  }
  return {
    face,
    found,
    choose,
    /** How many the ad has. */
    count: computed(() => (!keepsMissing && face.value === 'ready' && found.value.length) || ids().length),
    /** As long as the library was not read, or is empty, nobody knows what has left it: the ids go back as they came. */
    toSave: (): readonly Id[] =>
      (keepsMissing && !isChosenHere) || face.value !== 'ready' || !library.value.value?.length ? ids() : inOrder(),
    readLibrary,
  }
}
