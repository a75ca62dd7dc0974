import { stored, type Entry } from '@/platform/storage'
import { accountKey, getAgent, type SessionRecord } from './agent'

const email = stored<string>('email')
const profile = stored<{ nickName?: string }>('userInfo')

/** Hides an entry if another tab has signed in another account since. */
function ofAccount<T>({ read, write, remove }: Entry<T>): Entry<T> {
  const isOurs = () => accountKey(getAgent()) === accountKey()
  return {
    read: () => (isOurs() ? read() : undefined),
    write: value => void (isOurs() && write(value)),
    remove: () => void (isOurs() && remove()),
  }
}
/** What the signed-in account has bound on this phone: an email address, and a profile on the messaging platform. */
export const accountBindings = { email: ofAccount(email), profile: ofAccount(profile) }

/** Removes the previous account's bindings before another one signs in. */
export function clearOtherBindings(record: SessionRecord): void {
  if (accountKey(getAgent()) === accountKey(record)) return
  email.remove()
  profile.remove()
}
