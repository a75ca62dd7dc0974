import {
  bindAccountNum,
  getRoleAccountList,
  getRoleInfo,
  roleBindAccount,
  type SubAccountRecord,
} from '@/api/administration'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useSave } from '@/shared/page/useSave'
import { accountRows } from './accountRows'

/** "Nothing there" doesn't say that nobody has the role: it was not read. */
const unread = { ok: false, msg: '', body: undefined, lost: 'failed' } as const

/** Which accounts have a role. */
export function useRoleAccounts(role: Id) {
  const title = usePageQuery().text('role_title')
  const marks = useMarks<SubAccountRecord>(accountRows.idOf)
  /** Who has it by now. */
  let holders: readonly Id[] = []
  const having = async (): Promise<Answer<Id[]>> => {
    const answer = await getRoleAccountList({ id: role })
    return answer.ok || answer.lost ? answer : unread
  }
  async function mark() {
    const answer = await having()
    if (answer.ok) marks.start((holders = answer.value))
    return answer
  }

  const list = usePagedList<SubAccountRecord>({
    ...accountRows,
    async load(page, keyword) {
      const [answer, marked] = await Promise.all([accountRows.load(page, keyword), page === 1 && mark()])
      return marked && !marked.ok ? marked : answer
    },
  })
  onPageShow(() => void list.reload())

  /** Gives the role to all that are marked, and makes sure that the others have lost it. */
  async function send(): Promise<Answer<void>> {
    const marked = new Set(marks.ids.value)
    const here = list.all.value.map(({ id }) => String(id)).filter(id => marked.has(id))
    const bound = await roleBindAccount({ id: role, bind_id: [...new Set([...here, ...marked])].join(',') })
    if (!bound.ok || holders.every(id => marked.has(String(id)))) return bound
    const after = await having()
    if (!after.ok) return after
    const left = after.value.filter(id => !marked.has(String(id)))
    return left.length ? bindAccountNum({ role_id: '', account_id: left.join(',') }) : bound
  }

  /** A role that is gone would take from the accounts the one that they have. */
  async function renew() {
    const [found, marked] = await Promise.all([getRoleInfo({ id: role }), mark()])
    return found.ok || found.lost ? marked : found
  }
  const { save, maySave } = useSave({
    may: 'roleEdit',
    about: ['accounts of the role', role],
    called: () => title,
  })
  async function confirm() {
    const { unknown } = await save({
      renew,
      checks: () => [!marks.count.value && t('pages.system.selectAccountTip')],
      indicator: 'mask',
      send,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
    if (unknown) void list.reload({ changed: true })
  }
  return { ...list, marks, confirm, maySave }
}
