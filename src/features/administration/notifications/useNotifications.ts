import { reactive, ref, watch } from 'vue'
import { getAgentMsg } from '@/api/account'
import { msgSetting } from '@/api/administration'
import { deepClone } from '@/domain/records'
import { t } from '@/language'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'
import { findMissing, noNotifications, notificationKinds, personKey, storedText, withStored } from './notifications'

/** Who is told what happens, and how. */
export function useNotifications() {
  const { values: settings, take } = useForm(noNotifications)
  /** The people whose fields show. */
  const opened = reactive(new Set<string>())
  /** The kind of messages whose further people show although they are switched off: one of them lacks something. */
  const revealed = ref<string>()
  watch(
    () => notificationKinds.map(({ kind }) => settings[kind].staff?.set),
    () => (revealed.value = undefined), // the switch has been touched: it says what shows
  )

  const { canSave, scroll } = useEditedRecord({
    load: () => getAgentMsg(),
    fill({ agent_message }) {
      take(withStored(settings, agent_message))
      opened.clear()
      for (const { kind } of notificationKinds)
        settings[kind].staff?.detail.forEach(({ name }, at) => name && opened.add(personKey(kind, at)))
    },
  })

  const { save, faults, maySave } = useSave({ may: 'messageSettingEdit' })
  async function confirm() {
    const missing = findMissing(settings, person => opened.has(person))
    revealed.value = missing?.kind
    const sent = deepClone(settings)
    const { done } = await save({
      checks: [missing && { text: t(missing.text, [missing.number]), at: missing.at }],
      indicator: 'mask',
      send: () => msgSetting({ mess_json: storedText(sent) }),
      done: { text: t('tips.setSuccess'), duration: 1500 },
      refused: t('tips.setFail'),
    })
    if (done) take(sent)
  }
  const turn = (person: string) => void (opened.delete(person) || opened.add(person))
  return { settings, opened, turn, revealed, canSave, scroll, faults, maySave, confirm }
}
