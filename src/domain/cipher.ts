import { cbc } from '@noble/ciphers/aes.js'
import { md5 } from '@noble/hashes/legacy.js'

const toBytes = (text: string) => new TextEncoder().encode(text)
const toHex = (bytes: Uint8Array) => Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
const fromBase64 = (text: string) => Uint8Array.from(atob(text), letter => letter.charCodeAt(0))

/** The 16 bytes that a pass phrase stands for, as app and server derive them. */
export const keyOf = (passPhrase: string): Uint8Array => toBytes(toHex(md5(toBytes(passPhrase))).slice(10, 26))

/** AES-CBC with PKCS#7 padding; gives the cipher bytes as Base64 text. */
export const encrypt = (text: string, key: Uint8Array, vector: Uint8Array): string =>
  toBase64(cbc(key, vector).encrypt(toBytes(text)))

/** Throws when the text was not enciphered with this key and vector. */
export const decrypt = (text: string, key: Uint8Array, vector: Uint8Array): string =>
  new TextDecoder('utf-8', { fatal: true }).decode(cbc(key, vector).decrypt(fromBase64(text)))
