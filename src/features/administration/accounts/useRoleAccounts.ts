import {
  bindAccountNum,
  getRoleAccountList,
  getRoleInfo,
  getRoleListNew,
  roleBindAccount,
  type SubAccountRecord,
} from '@/api/administration'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { readAll } from '@/shared/page/readAll'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useSave } from '@/shared/page/useSave'
import { accountRows } from './accountRows'

/** Used instead of a reply whose `state` is 0: that may be a refusal, so it doesn't mean that nobody has the role. */
const failure = { ok: false, msg: '', body: undefined, lost: 'failed' } as const

export function useRoleAccounts(role: Id, title: string | undefined) {
  const marks = useMarks<SubAccountRecord>(accountRows.idOf)
  /** The accounts that have the role, as last loaded. */
  let holders: readonly Id[] = []
  const loadHolders = async (): Promise<Answer<Id[]>> => {
    const answer = await getRoleAccountList({ id: role })
    return answer.ok || answer.lost ? answer : failure
  }
  async function mark() {
    const answer = await loadHolders()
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

  /** Gives the role to the selected accounts, and removes it from deselected ones if the server hasn't. */
  async function send(): Promise<Answer<void>> {
    const marked = new Set(marks.ids.value)
    const deselected = holders.filter(id => !marked.has(String(id)))
    const here = list.all.value.map(({ id }) => String(id)).filter(id => marked.has(id))
    const bound = await roleBindAccount({ id: role, bind_id: [...new Set([...here, ...marked])].join(',') })
    if (!bound.ok || !deselected.length) return bound
    const after = await loadHolders()
    if (!after.ok) return after
    const left = deselected.filter(id => after.value.some(holder => sameId(holder, id)))
    return left.length ? bindAccountNum({ role_id: '', account_id: left.join(',') }) : bound
  }

  /** The number of accounts with the role that a sub-account or a clerk can't see. They would lose it. */
  let unseen = 0
  /** Checks that the role still exists: giving a deleted one would remove the accounts' present roles. */
  async function reload() {
    const isRole = ({ id }: { id: Id }) => sameId(id, role)
    const [found, roles, marked] = await Promise.all([
      getRoleInfo({ id: role }),
      !isOwner() &&
        readAll({ load: page => getRoleListNew({ page, keyword: '', state: '' }), endsOn: 'empty', until: isRole }),
      mark(),
    ])
    if (roles && !roles.ok) return roles
    unseen = roles ? Number(roles.value.find(isRole)?.account_num) - holders.length : 0
    return found.ok || found.lost ? marked : found
  }
  const { save, maySave } = useSave({ may: 'roleEdit', record: ['accounts of the role', role], called: () => title })
  async function confirm() {
    const { unknown } = await save({
      reload,
      checks: () => [!marks.count.value && t('pages.system.selectAccountTip')],
      question: () => (unseen > 0 ? t('own.ask.removeUnseenAccounts', [unseen]) : undefined),
      danger: true,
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
