import { reactive } from 'vue'
import { getProfileToEdit } from '@/api/account'
import { msgSetting } from '@/api/administration'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import {
  findMissing,
  isNobody,
  parseStored,
  mergedNotified,
  noNotifications,
  notificationKinds,
  personKey,
  storedText,
  withStored,
  type Notifications,
  type Person,
} from './notifications'

/** Loads the settings. Fails if they are unreadable or suddenly missing: a save would then delete the people to notify. */
function settingsReader() {
  let wereSet = false
  return async (): Promise<Answer<Notifications>> => {
    const answer = await getProfileToEdit()
    if (!answer.ok) return answer
    const kept = parseStored(answer.value.agent_message)
    const areSet = Object.keys(kept ?? {}).length > 0
    if (!kept || (wereSet && !areSet)) return { ok: false, msg: '', body: answer.body, lost: 'failed' }
    wereSet = areSet
    return { ...answer, value: withStored(noNotifications, kept) }
  }
}

export function useNotifications() {
  const form = useForm(noNotifications, {
    money: mergedNotified,
    goods: mergedNotified,
    bad: mergedNotified,
    system: mergedNotified,
  })
  const settings = form.values
  /** The people whose fields are open: at first, those with a name. */
  const opened = reactive(new Set<string>())
  const named = new Set<string>()
  /** Opens the fields of a person with a name. Closes those of a removed person, since open fields are required. */
  function openNamed(person: Person, key: string) {
    if (isNobody(person) && named.delete(key)) opened.delete(key)
    if (!person.name || named.has(key)) return
    named.add(key)
    opened.add(key)
  }

  function openAllNamed() {
    for (const { kind } of notificationKinds)
      settings[kind].staff?.detail.forEach((person, at) => openNamed(person, personKey(kind, at)))
  }

  function take(stored: Partial<Notifications>) {
    form.take(stored)
    openAllNamed()
  }
  const { scroll, foot, faults, maySave, save } = useEditor({
    form: { ...form, take },
    load: settingsReader(),
    fill: stored => stored,
    may: 'messageSettingEdit',
  })

  function confirm() {
    openAllNamed() // closes those whom the user has emptied
    return save({
      checks() {
        const missing = findMissing(settings, person => opened.has(person))
        return [missing && { text: t(missing.text, [missing.number]), at: missing.at }]
      },
      indicator: 'mask',
      send: () => msgSetting({ mess_json: storedText(settings) }),
      done: { text: t('tips.setSuccess'), duration: 1500 },
      refused: t('tips.setFail'),
    })
  }
  const toggle = (person: string) => void (opened.delete(person) || opened.add(person))
  return { settings, opened, toggle, scroll, foot, faults, maySave, confirm }
}
