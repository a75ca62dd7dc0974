/*
 * Lets the user mark materials for the use that `given` names, and passes them to `choose` once
 * there is at least one and no more than that use's `most`.
 */
import type { MaterialRecord } from '@/api/advertising'
import { t } from '@/language'
import { materialUses, useMaterialPick } from '@/shared/materials/pickMaterials'
import { useMarks } from '@/shared/page/useMarks'
import { toast } from '@/ui/notice'
import { useMaterials } from './useMaterials'

export function useMaterialChoice() {
  const { given, choose } = useMaterialPick()
  const { video, most, tooMany, strict } = materialUses[given?.use ?? 'pictureAd']
  const marks = useMarks<MaterialRecord>(material => material.source_id, {
    limit: strict ? most : 0,
    // `list` is declared below and itself needs `marks.has`, so it can only be read later, through
    // this function.
    among: () => list.all.value,
  })
  marks.start(given?.chosen ?? [])
  const list = useMaterials(() => video, marks.has)

  function confirm() {
    const chosen = list.all.value.filter(marks.has)
    if (chosen.length > most) toast(t(tooMany), { duration: 2000 })
    else if (!chosen.length) toast(t('own.select', [t('pages.advertisement.material')]), { duration: 2000 })
    else choose(chosen)
  }
  return { list, marks, strict, confirm }
}
