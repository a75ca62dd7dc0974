import { computed, shallowRef } from 'vue'
import { getMaterialList, type MaterialRecord } from '@/api/advertising'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { useReading } from '@/shared/page/useReading'
import type { LoadState } from '@/ui/loadState'
import type { AdKind } from './adKind'

/** The materials of an ad. The ad contains only their ids, so the rest comes from the library. */
export function useAdMaterials(ids: () => readonly Id[], { keepsMissing }: AdKind) {
  const library = useReading(() => getMaterialList(), { keeps: true, again: byItself => readLibrary(byItself) })
  /** The user's choice, until the library has reloaded. */
  const chosen = shallowRef<readonly MaterialRecord[]>([])
  /** Until the user chooses materials, an ad with `keepsMissing` sends its ids back unchanged. */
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
  const status = computed((): LoadState => {
    if (isChosen.value) return 'ready'
    return library.failed.value ? 'failed' : library.status.value
  })
  const found = computed(() => among(isChosen.value ? chosen.value : (library.value.value ?? [])))

  /** The ids in the order of the library. Deleted materials come last if `keepsMissing`, otherwise they are dropped. */
  function inOrder(): readonly Id[] {
    const known = found.value.map(({ source_id }) => source_id)
    return keepsMissing ? [...known, ...ids().filter(id => !known.some(one => sameId(one, id)))] : known
  }
  return {
    status,
    found,
    choose,
    count: computed(() => (!keepsMissing && status.value === 'ready' && found.value.length) || ids().length),
    /** The ids to send. Drops none if the library is empty or hasn't loaded: the materials may still exist. */
    toSave: (): readonly Id[] =>
      (keepsMissing && !isChosenHere) || status.value !== 'ready' || !library.value.value?.length ? ids() : inOrder(),
    readLibrary,
  }
}
