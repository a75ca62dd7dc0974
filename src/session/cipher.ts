import { sessionPassPhrase } from '@/deployment'
import { requireExport } from '@/platform/requireExport'

let cipher: typeof import('@/domain/cipher')

/** Loads the code of `encrypt` and `decrypt`. Await it before you call them. */
export async function openCipher(): Promise<void> {
  cipher = await import('@/domain/cipher')
  requireExport(cipher.encrypt)
}

/** The default key, derived for each use and never kept. */
const sessionKey = () => cipher.keyOf(sessionPassPhrase)

/** Encrypts as the server expects. */
export const encrypt = (text: string, key = sessionKey(), vector = key): string => cipher.encrypt(text, key, vector)

/** Throws if the text was encrypted with another key. */
export const decrypt = (text: string, key = sessionKey(), vector = key): string => cipher.decrypt(text, key, vector)
