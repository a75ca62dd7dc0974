import { stored, type Entry } from '@/platform/storage'
import { accountKey, getAgent, type SessionRecord } from './agent'

const email = stored<string>('email')
const profile = stored<{ nickName?: string }>('userInfo')

/** Another window may have signed in somebody else since. */
function ofAccount<T>({ read, write, remove }: Entry<T>): Entry<T> {
  const isOurs = () => accountKey(getAgent()) === accountKey()
  return {
    read: () => (isOurs() ? read() : undefined),
    write: value => void (isOurs() && write(value)),
    remove: () => void (isOurs() && remove()),
  }
}
/** What the signed-in account has bound on this phone: the e-mail address, and a profile of the messaging platform. */
export const bound = { email: ofAccount(email), profile: ofAccount(profile) }

/** What the last account has bound is no business of the one that signs in now. */
export function forgetBoundBefore(record: SessionRecord): void {
  if (accountKey(getAgent()) === accountKey(record)) return
  email.remove()
  profile.remove()
}
