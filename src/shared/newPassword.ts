import { t, type TextKey } from '@/language'

const shortest = 6
export const isTooShort = (password: string): boolean => password.length < shortest

/** What keeps a password that was typed twice from being sent; `missing` asks for it. */
export const passwordChecks = ({ password, repeated }: { password: string; repeated: string }, missing: TextKey) => [
  (!password || !repeated) && t(missing),
  isTooShort(password) && t('tips.passwordFormat'),
  password !== repeated && t('tips.passwordNotSame'),
]
