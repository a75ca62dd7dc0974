import { afterEach, expect, it, vi } from 'vitest'
import { phone } from './phone'

afterEach(() => vi.unstubAllGlobals())

it('stores a password in the browser, and reads it only for its own user', async () => {
  const kept: object[] = []
  const credentials = { store: async (credential: object) => void kept.push(credential), get: async () => kept[0] }
  function PasswordCredential(this: object, given: object) {
    Object.assign(this, given)
  }
  vi.stubGlobal('window', { PasswordCredential })
  vi.stubGlobal('navigator', { credentials })
  await phone.secrets.write('demo', 'secret1')
  expect(kept).toEqual([{ id: 'demo', password: 'secret1' }])
  expect(await Promise.all(['demo', 'office'].map(phone.secrets.read))).toEqual(['secret1', undefined])
})

it("returns the phone's position with six decimals", async () => {
  const coords = { longitude: 121.47370149, latitude: 31.2304 }
  const getCurrentPosition = (found: (position: object) => void) => found({ coords })
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  expect(await phone.position()).toEqual({ lng: 121.473701, lat: 31.2304 })
})
