import { cbc } from '@noble/ciphers/aes.js'
import { md5 } from '@noble/hashes/legacy.js'

const toBytes = (text: string) => new TextEncoder().encode(text)
const toHex = (bytes: Uint8Array) => Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
const fromBase64 = (text: string) => Uint8Array.from(atob(text), letter => letter.charCodeAt(0))

/** Derives a key from a pass phrase, as the server does: 16 of the hex digits of its MD5. */
export const keyOf = (passPhrase: string): Uint8Array => toBytes(toHex(md5(toBytes(passPhrase))).slice(10, 26))

/** AES-CBC with PKCS#7 padding. Returns Base64. */
export const encrypt = (text: string, key: Uint8Array, vector: Uint8Array): string =>
  toBase64(cbc(key, vector).encrypt(toBytes(text)))

/** Throws if the text was encrypted with another key. */
export const decrypt = (text: string, key: Uint8Array, vector: Uint8Array): string =>
  new TextDecoder('utf-8', { fatal: true }).decode(cbc(key, vector).decrypt(fromBase64(text)))
