import { computed, reactive } from 'vue'
import { changeUserDetail, getVipCardList } from '@/api/members'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isMainAccount } from '@/session/permission'
import { useReading } from '@/shared/page/useReading'
import { useSave } from '@/shared/page/useSave'

const none = 0

/** The level of a member and how long it is valid, as the address brings them and as they shall be. */
export function useMemberLevel() {
  const query = usePageQuery()
  const user_id = query.text('user_id')
  const day = (name: string) => query.text(name)?.split(' ')[0] || openDay
  const today = dayOf()
  const before = { level: query.number('vip_card_id') ?? none, since: day('before_time'), until: day('last_time') }
  const form = reactive({
    level: before.level as Id,
    forever: before.until === openDay,
    until: before.until === openDay ? today : before.until,
    reason: '',
  })

  const { value, face, read } = useReading(() => getVipCardList({ state: 0 }))
  if (user_id) void read()
  const levels = computed(
    () => value.value && [{ level_id: none, level_name: t('own.vipDetail.noLevel') }, ...value.value],
  )
  const chosen = computed({
    get: () =>
      Math.max(
        0,
        (levels.value ?? []).findIndex(({ level_id }) => sameId(level_id, form.level)),
      ),
    set: position => void (form.level = levels.value![position]!.level_id),
  })
  /** Until the levels were read nobody knows whether the present one is gone: it goes back as it came. */
  const after = () => levels.value?.[chosen.value]!.level_id ?? before.level

  /** A level with its last day, for the question. */
  function named(level: Id, until: string): string {
    if (!Number(level)) return t('own.vipDetail.noLevel')
    const name = levels.value?.find(({ level_id }) => sameId(level_id, level))?.level_name ?? level
    return `${name} · ${until === openDay ? t('pages.market.foreverValid').trim() : until}`
  }

  const { save, busy, maySave, faults } = useSave({ may: isMainAccount, about: ['level', user_id ?? ''] })
  function confirm() {
    const until = form.forever ? openDay : form.until
    return save({
      checks: [!form.reason && { text: t('own.vipDetail.reasonTip'), at: 'reason' }],
      question: t('own.vipDetail.ifChangeLevel', {
        before: named(before.level, before.until),
        after: named(after(), until),
      }),
      indicator: 'mask',
      moves: true,
      send: () =>
        changeUserDetail({
          user_id,
          type: 1,
          log_before: before.level,
          log_after: after(),
          log_time_before: before.since === openDay ? today : before.since,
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
    /** The names of the levels; none until they were read. */
    names: computed(() => (levels.value ?? []).map(({ level_name }) => level_name)),
    chosen,
    face,
    read,
    busy,
    maySave,
    faults,
    confirm,
  }
}
