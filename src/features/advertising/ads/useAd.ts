/*
 * Runs the editor of a single ad: it reads the query, fills the form, loads a stored ad and sends
 * the result. An `advert_id` in the query means editing; without one the form starts blank, with
 * the first priority that is free among `has_priority`. The form contains only material ids, which
 * `useAdMaterials` reads through a getter, so a choice has to reach both.
 */
import { addAdvertising, checkAdvertising, type AdvertDetail } from '@/api/advertising'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { campaignMerges, firstFree, priorityTaken } from '@/shared/campaign/schedule'
import { pickMaterials } from '@/shared/materials/pickMaterials'
import { checksOf } from '@/shared/page/formFault'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { adFaults, blankAd, materialUse, mergedContent, readAd, storedAd } from './adForm'
import { useAdKind } from './adKind'
import { useAdMaterials } from './useAdMaterials'

export function useAd() {
  const kind = useAdKind()
  const query = usePageQuery()
  // A missing id becomes 0, which marks the ad as new and is also what `confirm` then sends.
  const advert_id = query.number('advert_id') ?? 0
  const isNew = !advert_id
  const taken = query.list('has_priority') ?? []
  const typed = useForm({ ...blankAd(kind), priority: firstFree(taken) }, { ...campaignMerges, content: mergedContent })
  const form = typed.values
  const materials = useAdMaterials(() => form.content.ids, kind)
  const { scroll, foot, faults, save } = useEditor({
    form: typed,
    async load(forSave): Promise<Answer<AdvertDetail>> {
      // Started before the ad is requested, so both load at the same time. Only a save waits for
      // the library.
      const library = materials.readLibrary()
      const answer = await checkAdvertising({ advert_id })
      if (forSave) await library // tells which materials still exist
      return answer
    },
    fill: stored => readAd(stored, kind),
    isNew,
    called: () => form.name,
    may: isNew ? kind.rights.add : kind.rights.edit,
  })

  async function chooseMaterials() {
    const { content } = form
    const chosen = await pickMaterials({ use: materialUse(content), chosen: content.ids })
    if (!chosen) return
    // Passes on the full records, so the chosen materials can be shown before the library has
    // reloaded.
    materials.choose(chosen)
    form.content.ids = chosen.map(({ source_id }) => source_id)
  }

  const confirm = () =>
    save({
      checks: () => checksOf(adFaults(form, kind, { taken, count: materials.count.value })),
      indicator: 'mask',
      send: () =>
        addAdvertising({
          advert_agent_id: agent.agent_info.agent_id,
          advert_id,
          ...storedAd(form, materials.toSave()),
          advert_type: kind.type,
        }),
      creates: isNew,
      done: t('tips.operateSuccess'),
      refused(msg) {
        // A taken priority gets its own text for any kind. Other messages appear only if the kind
        // has `tellsReason`, and an empty one falls back to the general text.
        if (msg === priorityTaken) return t('pages.market.sequenceTip')
        return (kind.tellsReason && msg) || t('tips.operateError')
      },
      backAfter: 700,
    })

  return { kind, form, materials, scroll, foot, faults, chooseMaterials, confirm }
}
