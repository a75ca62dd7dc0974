/*
 * Runs the material library: tabs by permission, one list that follows the selected tab, and marks
 * for deleting several materials at once. The tab picks a kind, the kind decides whether the list
 * holds videos or pictures, and the marks refer to that list. Deleting and uploading are given the
 * same `changed`, which reloads the list.
 */
import { computed, ref, watch } from 'vue'
import { delMaterial, type MaterialRecord } from '@/api/advertising'
import { t } from '@/language'
import { checkOperatePermission } from '@/session/permission'
import { showMaterial } from '@/shared/materials/showMaterial'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { useSave } from '@/shared/page/useSave'
import { tell } from '@/ui/overlay/dialog'
import { useLeave } from '@/ui/overlay/lastTap'
import { useMaterials } from './useMaterials'
import { useMaterialUpload } from './useMaterialUpload'

const kinds = [
  { title: 'pages.advertisement.video', right: 'videoUpload', video: true },
  { title: 'common.image', right: 'imageUpload', video: false },
] as const

/** Users see only the kinds of materials that they may upload. */
export function useMaterialLibrary() {
  const tabs = kinds.filter(({ right }) => checkOperatePermission(right))
  const tab = ref(0)
  const kind = computed(() => tabs[tab.value])
  const leave = useLeave()
  // Without a right to either kind, `tabs` is empty and `kind` undefined, so the list falls back
  // to pictures while the message shows; then the page is left.
  if (!tabs.length) void tell(t('pages.login.noPermissionsSet')).then(() => leave())

  const list = useMaterials(() => kind.value?.video ?? false)
  const marks = useMarks<MaterialRecord>(material => material.source_id, { among: () => list.all.value })
  const { batch, toggleBatch } = useBatch(marks)
  // Marks and page number belong to the previous tab: page 3 of the videos may not exist among the
  // pictures.
  watch(tab, () => {
    marks.clear()
    list.page.value = 0
  })

  const changed = () => list.reload({ changed: true })
  const { save } = useSave({ may: kinds.map(({ right }) => right), changed })
  async function remove() {
    // Takes the marked materials from the current list, so a mark whose material is no longer
    // listed isn't sent for deletion.
    const marked = list.all.value.filter(marks.has)
    if (!marked.length) return
    const { done } = await save({
      rows: marked.map(({ source_id }) => source_id),
      question: t('own.material.ifDelete', [marked.length]),
      danger: true,
      indicator: true,
      send: () => delMaterial({ source_id: marked.map(({ source_id }) => source_id).join() }),
      done: { text: t('tips.deleteSuccess'), icon: 'success', duration: 1500 },
      refused: { text: t('tips.deleteError'), duration: 1500 },
    })
    if (done) marks.toggleAll(marked, false) // they stay listed until the reload
  }

  return {
    tabs,
    tab,
    list,
    marks,
    batch,
    toggleBatch,
    press: (material: MaterialRecord) =>
      batch.value ? marks.toggle(material) : void showMaterial(material, list.all.value),
    remove,
    upload: useMaterialUpload({ isEmpty: list.isEmpty, changed }),
  }
}
