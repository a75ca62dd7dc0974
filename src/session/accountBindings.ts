import { stored, type Entry } from '@/platform/storage'
import { accountKey, getAgent, type SessionRecord } from './agent'

const email = stored<string>('email')
const profile = stored<{ nickName?: string }>('userInfo')

/** Protects a stored entry: once another tab has signed in another account, this tab neither reads nor changes it. */
function ofAccount<T>({ read, write, remove }: Entry<T>): Entry<T> {
  const isOurs = () => accountKey(getAgent()) === accountKey()
  return {
    read: () => (isOurs() ? read() : undefined),
    write: value => void (isOurs() && write(value)),
    remove: () => void (isOurs() && remove()),
  }
}
/** The email address that the user has bound on this phone, and his profile on the messaging platform. */
export const accountBindings = { email: ofAccount(email), profile: ofAccount(profile) }

/** Removes the previous account's bindings, unless the same account signs in again. */
export function clearOtherBindings(record: SessionRecord): void {
  if (accountKey(getAgent()) === accountKey(record)) return
  email.remove()
  profile.remove()
}
