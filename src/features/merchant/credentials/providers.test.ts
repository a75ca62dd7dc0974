import { expect, it } from 'vitest'
import { providers, maskedCredential, type ProviderCode } from './providers'

const credential = (provider: ProviderCode, key: string) =>
  providers[provider].credentials.find(one => one.key === key)!

it.each<[provider: ProviderCode, key: string, fits: string[], others: string[]]>([
  ['mo', 'merchantid', ['123456789012345'], ['', '12345678901234', '1234567890123456', '12345678901234x']],
  ['mo', 'trmno', ['00000001'], ['1234567']],
  ['mo', 'key', ['aB3'], ['', 'a-b', 'a_b', 'é']],
  ['mo', 'merchant', ["Wong's 1"], ['', '  ']],
  ['tw', 'trmno', ['007'], ['', '7a']],
  ['tl', 'token', ['one\ntwo'], ['']],
])('%s: validates %s', (provider, key, fits, others) => {
  const { is } = credential(provider, key)
  expect([...fits, ...others].filter(value => is.test(value))).toEqual(fits)
})

it.each([
  ['0123456789', '******6789'],
  ['abcd', '****'],
  ['', ''],
  [undefined, ''],
  [null, ''],
  [123456789, '*****6789'],
  ['x'.repeat(2000), `${'*'.repeat(28)}xxxx`],
])('shows the secret %j as %j', (value, shows) => expect(maskedCredential(credential('mo', 'key'), value)).toBe(shows))
it('shows other credentials in full', () =>
  expect(maskedCredential(credential('mo', 'store'), '0123456789')).toBe('0123456789'))
