/*
 * Fills a form with one account and saves it, as a new one or as a change to the one whose `id` is
 * in the address. Loading asks for the roles and the account together, `fill` copies the account
 * into the form, and `confirm` goes through the checks before it sends. The form keeps the role as
 * an id, while the picker works with its position in `roles`, and `role` translates between them.
 */
import { computed, shallowRef } from 'vue'
import { createAccount, getAccountInfo, getRoleList, updateAccount, type AccountInfo } from '@/api/administration'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { picked, sameId } from '@/domain/records'
import { phrase, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isTooShort } from '@/shared/newPassword'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { states } from '../enabled'

/**
 * Used if the address has no `id`; `load` also asks the server for the account under this number.
 */
const newAccount = '0'
const shortestPhone = 6

export function useAccount() {
  const id = usePageQuery().text('id') || newAccount
  const isNew = id === newAccount
  const form = useForm({
    username: '',
    nickname: '',
    mobile: '',
    email: '',
    avatar: '',
    password: '',
    state: states.enabled,
    role_id: '' as Id,
  })
  const account = form.values

  const roles = shallowRef<{ role_id: Id; role_title: string }[]>([])
  const { scroll, foot, faults, save } = useEditor({
    form,
    async load(): Promise<Answer<Partial<AccountInfo>>> {
      const [given, answer] = await Promise.all([getRoleList(), getAccountInfo({ id })])
      // A failure other than state 0 ends the load, so the form can't be saved with roles that are
      // unknown.
      if (!given.ok && given.state !== 0) return given
      const own = (answer.ok && answer.value.role_id) || 0
      // State 0 may be a refusal to list the roles, so the account can keep its own.
      const kept = Number(own) > 0 ? [{ role_id: own, role_title: t('own.named.number', [own]) }] : []
      roles.value = given.ok ? given.value : kept
      // For a new account, the server may return nothing.
      return answer.ok || !isNew ? answer : { ...answer, ok: true, value: {} }
    },
    // `username` is copied to be shown, though an update doesn't send it; `password` stays empty.
    fill: ({ state = states.enabled, role_id = '', ...found }) => ({
      ...picked(found, ['username', 'nickname', 'mobile', 'email', 'avatar']),
      state: Number(state),
      role_id,
    }),
    called: () => account.nickname,
    may: isNew ? 'accountAdd' : 'accountEdit',
    ...(!isNew && { record: ['account', id] }),
  })

  /** The position of the account's role in `roles`, or -1. */
  const role = computed({
    get: () => roles.value.findIndex(({ role_id }) => sameId(role_id, account.role_id)),
    // `at` has to be a position in `roles`, so nothing can be chosen while the list is empty.
    set: at => (account.role_id = roles.value[at]!.role_id),
  })

  /** Shown if no role is selected. */
  const roleTip = () => t(roles.value.length ? 'pages.system.selectRoleTip' : 'own.roleDetail.none')

  // Listed in the order in which they are reported. The username and password matter only for a
  // new account, as an update sends neither. An empty phone number has a text of its own, while
  // '12345', with 5 characters of 6, gets the last one.
  const checks = () => [
    isNew && !account.username && { at: 'username', text: t('pages.system.loginAccountTip') },
    isNew && !account.password && { at: 'password', text: t('pages.login.pleaseFillInPassword') },
    isNew && isTooShort(account.password) && { at: 'password', text: t('tips.passwordFormat') },
    !account.nickname && { at: 'nickname', text: t('pages.system.accountNicknameTip') },
    role.value < 0 && { at: 'role', text: roleTip() },
    !account.avatar && { at: 'avatar', text: t('pages.personal.accountAvatarTip') },
    !account.mobile && {
      at: 'mobile',
      text: phrase('tips.pleaseFillInPhone', '(', 'pages.system.forLoginAccount', ')'),
    },
    account.mobile.length < shortestPhone && { at: 'mobile', text: t('pages.system.phoneNumTip') },
  ]
  // What both requests have in common; `confirm` adds the username and password, or else the `id`.
  const fields = () => picked(account, ['nickname', 'mobile', 'email', 'avatar', 'state', 'role_id'])
  const confirm = () =>
    save({
      checks,
      indicator: 'mask',
      send: isNew
        ? () => createAccount({ ...fields(), ...picked(account, ['username', 'password']) })
        : () => updateAccount({ ...fields(), id }),
      creates: isNew,
      done: t('tips.operateSuccess'),
      backAfter: 700,
    })
  return { isNew, account, roles, role, roleTip, scroll, foot, faults, confirm }
}
