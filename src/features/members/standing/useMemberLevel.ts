import { shallowRef, toRef } from 'vue'
import { changeUserDetail, getUserDetail, getVipCardList } from '@/api/members'
import { mapped, orNone } from '@/api/operation'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'
import { useLevelChoice } from '../useLevelChoice'

const none = 0

interface Standing {
  level: Id
  /** First and last day; `openDay`: no limit. */
  since: string
  until: string
}

/** The level of a member and how long it is valid, as the address brings them and as they shall be. */
export function useMemberLevel() {
  const query = usePageQuery()
  const user_id = query.text('user_id')
  const day = (name: string) => query.text(name)?.split(' ')[0] || openDay
  const today = dayOf()
  const handed: Standing = {
    level: query.number('vip_card_id') ?? none,
    since: day('before_time'),
    until: day('last_time'),
  }
  const before = shallowRef(handed)
  const { values: form, take } = useForm({ level: none as Id, forever: false, until: today, reason: '' })
  async function readStanding() {
    return mapped(await getUserDetail({ user_id }), ({ card_level_id, time }): Standing => {
      const now = { ...handed, level: card_level_id || none }
      if (!time) return now
      const [since, until] = time.split(',') // without a limit it is one word
      return { ...now, ...(until && since && { since }), until: until || openDay }
    })
  }
  /** Somebody may have changed it since the address was made. */
  const { canSave, scroll } = useEditedRecord({
    load: () => orNone(readStanding(), handed),
    fill(now) {
      before.value = now
      const forever = now.until === openDay
      take({ level: now.level, forever, until: forever ? today : now.until })
    },
    handed,
    isNew: !user_id,
  })

  const level = useLevelChoice(
    toRef(form, 'level'),
    () => getVipCardList({ state: 0 }),
    () => [{ level_id: none, level_name: t('own.vipDetail.noLevel') }],
  )
  if (user_id) void level.read()

  /** A level with its last day, for the question. */
  function named(id: Id, until: string): string {
    if (!Number(id)) return t('own.vipDetail.noLevel')
    const name = level.levels.value.find(({ level_id }) => sameId(level_id, id))?.level_name ?? id
    return `${name} · ${until === openDay ? t('pages.market.foreverValid').trim() : until}`
  }

  const { save, busy, maySave, faults } = useSave({ may: isOwner, about: ['level', user_id ?? ''] })
  function confirm() {
    const until = form.forever ? openDay : form.until
    return save({
      checks: () => [!form.reason && { text: t('own.vipDetail.reasonTip'), at: 'reason' }],
      question: t('own.vipDetail.ifChangeLevel', {
        before: named(before.value.level, before.value.until),
        after: named(level.toSave(), until),
      }),
      indicator: 'mask',
      moves: true,
      send: () =>
        changeUserDetail({
          user_id,
          type: 1,
          log_before: before.value.level,
          log_after: level.toSave(),
          log_time_before: before.value.since === openDay ? today : before.value.since,
          log_time_after: until,
          log_remark: form.reason,
        }),
      done: t('tips.changeSuccess'),
      refused: t('tips.changeError'),
      backAfter: 700,
    })
  }
  return {
    user_id,
    form,
    level,
    busy,
    canSave,
    scroll,
    maySave,
    faults,
    confirm,
  }
}
