import { sessionPassPhrase } from '@/deployment'
import { unlessEmpty } from '@/platform/unlessEmpty'

let cipher: typeof import('@/domain/cipher')

/** Brings what the functions below stand on. A first visit shows its page before it. */
export async function openCipher(): Promise<void> {
  cipher = await import('@/domain/cipher')
  unlessEmpty(cipher.encrypt)
}

/** The session cipher's key, which is its vector too. Derived anew at each use: nothing of it is kept. */
const sessionKey = () => cipher.keyOf(sessionPassPhrase)

/** Enciphers as the server deciphers. */
export const encrypt = (text: string, key = sessionKey(), vector = key): string => cipher.encrypt(text, key, vector)

/** Throws when the text was not enciphered with this key and vector. */
export const decrypt = (text: string, key = sessionKey(), vector = key): string => cipher.decrypt(text, key, vector)
