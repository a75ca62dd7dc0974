import { afterEach, expect, it, vi } from 'vitest'
import { phone } from './phone'

afterEach(() => vi.unstubAllGlobals())

it("reads a password from the browser's store only for its own user", async () => {
  const get = async () => ({ id: 'office', password: 'desk123' })
  vi.stubGlobal('window', { PasswordCredential: vi.fn() })
  vi.stubGlobal('navigator', { credentials: { get } })
  expect(await Promise.all(['office', 'demo'].map(phone.secrets.read))).toEqual(['desk123', undefined])
})
