import { shallowRef, watch } from 'vue'
import { goodsPushInfo, goodsPushUpdate } from '@/api/advertising'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { campaignMerges, firstFree } from '@/shared/campaign/schedule'
import { pickMaterials } from '@/shared/materials/pickMaterials'
import { useEditor } from '@/shared/page/useEditor'
import { byMeaning } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import type { Fault } from '@/ui/form/FormRow.vue'
import { mayPush } from './mayPush'
import { blankPush, readPush, storedPush } from './pushForm'
import { usePushTarget } from './usePushTarget'

/** Edits a push, an ad for a drink. Only the server checks it. */
export function usePush() {
  const query = usePageQuery()
  const picture_id = query.number('picture_id')
  const taken = (query.text('first') ?? '').split(',')
  const typed = useForm(
    { ...blankPush(), priority: firstFree(taken) },
    { schedule: campaignMerges.schedule, target: byMeaning(({ machine, drink }) => [machine, drink]) },
  )
  const form = typed.values
  const { scroll, foot, save } = useEditor({
    form: typed,
    load: () => goodsPushInfo({ picture_id }),
    fill: ({ push, drinks }) => readPush(push, drinks),
    isNew: !picture_id,
    called: () => form.name,
    may: mayPush,
    ...(picture_id && { record: ['push', picture_id] }),
  })
  const target = usePushTarget(form)

  /** The server's message, if it has refused a push without a drink. */
  const drinkFault = shallowRef<Fault>()
  watch(
    () => form.target.drink,
    () => (drinkFault.value = undefined),
  )

  async function choosePicture() {
    const chosen = form.pictures.map(({ source_id }) => source_id)
    form.pictures = (await pickMaterials({ use: 'push', chosen })) ?? form.pictures
  }

  const confirm = () =>
    save({
      indicator: 'mask',
      send: () =>
        goodsPushUpdate({
          picture_id: picture_id ?? '',
          ...storedPush(form),
          picture_agent_id: agent.agent_info.agent_id,
        }),
      creates: !picture_id,
      refused(msg) {
        const text = msg || t('tips.operateError')
        if (form.name && form.target.machine && !form.target.drink) drinkFault.value = { text }
        return text
      },
      done: t('tips.operateSuccess'),
      backAfter: 1000,
    })

  return { form, target, drinkFault, scroll, foot, choosePicture, confirm }
}
