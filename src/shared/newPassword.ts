import { reactive } from 'vue'
import type { Answer } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { useSave, type Saving } from './page/useSave'

const shortest = 6
export const isTooShort = (password: string): boolean => password.length < shortest

/** A new password, typed twice. `missing`: the message for an empty field. */
export function useTypedPassword(missing: TextKey) {
  const typed = reactive({ password: '', repeated: '' })
  const clear = () => void Object.assign(typed, { password: '', repeated: '' })
  const { save } = useSave()

  /** Resolves with whether the password was changed. */
  async function send<T>(
    change: (password: string) => Promise<Answer<T>>,
    says: Pick<Saving<T>, 'called' | 'rows' | 'done' | 'refused'>,
  ) {
    const { password, repeated } = typed
    const checks = () => [
      (!password || !repeated) && t(missing),
      isTooShort(password) && t('tips.passwordFormat'),
      password !== repeated && t('tips.passwordNotSame'),
    ]
    const { done } = await save({
      checks,
      question: t('tips.ifChangePassword'),
      indicator: 'mask',
      async send() {
        const answer = await change(password)
        clear() // even if the server refuses, since the user can't correct hidden text
        return answer
      },
      unknown: t('own.request.unknownPassword'),
      ...says,
    })
    return done
  }
  return { typed, clear, send }
}
