/*
 * Checks the session cipher, the encrypted session record, the data bound to an account and the
 * shared store, with a Map in place of the browser's storage. `start` stands for a restart: it
 * resets the module registry, so modules imported after it have fresh state, and only the entries
 * that a test passes on survive. A module that a test imports after `start` is the same instance
 * that the restarted app uses.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { decrypt, encrypt, openCipher } from './cipher'
import type { ManagementModule, Rule } from './store'

// Has to happen here and not in a hook: the table of stored records below calls `encrypt` while
// the tests are still being collected, before any hook runs.
await openCipher()

describe('the session cipher', () => {
  it('encrypts a sign-in as the server expects', () => {
    const payload = { agent_openid: 'openid', password: 'secret1', username: 'demo' }
    // A fixed result notices a change that `encrypt` and `decrypt` make together, which the round
    // trip below can't. JSON.stringify keeps the order of the properties, so reordering `payload`
    // would change the result too.
    expect(encrypt(JSON.stringify(payload))).toBe(
      'KbPS6mhFiZz36vYS+zt6N2diDTnABinzJKoLHPf29BHWMX4ym15JsOawr2RubTY9dMBuIF8dy9RXr6jP2EbUCr78KfVu5EA0F5ilvxlYDLI=',
    )
  })
  it.each(['', 'Привет 你好 🥤', 'x'.repeat(16)])('encrypts and decrypts "%s"', text =>
    expect(decrypt(encrypt(text))).toBe(text),
  )
})

/** Restarts the app with `kept` in its storage. Returns the exports of `agent.ts` and `store.ts`, and the storage as `kept`. */
async function start(kept: Record<string, string> = {}, isFull = false) {
  // The Map is a copy, so a second start never writes into the entries of the first.
  const entries = new Map(Object.entries(kept))
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => entries.get(key) ?? null,
    setItem(key: string, value: string) {
      // Only writing fails when the storage is full. Removing still works, and the test of the
      // full storage relies on that.
      if (isFull) throw new DOMException('full', 'QuotaExceededError')
      entries.set(key, value)
    },
    removeItem: (key: string) => entries.delete(key),
  })
  vi.stubGlobal('sessionStorage', {})
  // Without the reset, the imports below would return the modules of the previous start, state
  // included. The storage is stubbed first because `store.ts` reads `rule_ids` while it loads.
  vi.resetModules()
  const { resumeSession } = await import('./beginSession')
  await resumeSession()
  return { ...(await import('./agent')), ...(await import('./store')), kept: entries }
}
// Vitest runs a function returned by `beforeEach` as cleanup after the test, so the stubs go away
// even if the test fails.
beforeEach(() => () => vi.unstubAllGlobals())

describe('the session record', () => {
  it('survives a restart, encrypted', async () => {
    const first = await start()
    // The reset in `start` made the cipher opened at the top of the file a different instance, so
    // the one that belongs to `first` is opened here.
    await (await import('./cipher')).openCipher()
    first.setAgent({ agent_id: 7, token: 'abc', username: '王' })
    expect([...first.kept.values()].join()).not.toContain('abc')
    const second = await start(Object.fromEntries(first.kept))
    expect(second.agent.agent_info).toMatchObject({ agent_id: 7, token: 'abc', username: '王' })
  })
  // Entries are stored as JSON, hence the inner quotes. The broken ones get past that layer and
  // fail at a later step: Base64, decryption, the inner JSON or the type of its value.
  it.each([
    ['nothing', undefined],
    ['invalid Base64', '"%%%"'],
    ['a text encrypted with another key', '"AAAAAAAAAAAAAAAAAAAAAA=="'],
    ['invalid JSON', JSON.stringify(encrypt('{'))],
    ['null instead of a record', JSON.stringify(encrypt('null'))],
  ])('is empty if %s is stored', async (_, agent) => {
    const session = await start(agent === undefined ? {} : { agent })
    expect(session.getAgent()).toEqual({})
  })
  it("is removed if the phone's storage is too full to replace it", async () => {
    const first = await start()
    await (await import('./cipher')).openCipher()
    first.setAgent({ agent_id: 7, token: 'abc' })
    // The record of account 7 is still stored, but it can't be overwritten. If it stayed, the next
    // start would resume account 7 after the user had switched to 8.
    const { setAgent, kept } = await start(Object.fromEntries(first.kept), true)
    setAgent({ agent_id: 8, token: 'def' })
    expect(kept.has('agent')).toBe(false)
  })
})

it('the bound email address and profile stay until another account signs in, and are hidden from its tab', async () => {
  const { agent, setAgent, kept } = await start()
  await (await import('./cipher')).openCipher()
  const { accountBindings, clearOtherBindings } = await import('./accountBindings')
  const { email, profile } = accountBindings
  const [mine, other] = [{ agent_id: 7 }, { agent_id: 8 }]
  const bound = () => [email.read(), profile.read()]

  agent.agent_info = mine
  setAgent(mine)
  email.write('ming@tolvo.example')
  profile.write({ nickName: 'Ming' })
  clearOtherBindings(mine)
  expect(bound()).toEqual(['ming@tolvo.example', { nickName: 'Ming' }])

  agent.agent_info = other // in another tab
  // Neither this write nor the removal may reach the entries of account 7: they read as undefined
  // for account 8, and unchanged once `mine` is back.
  email.write('other@tolvo.example')
  profile.remove()
  expect(bound()).toEqual([undefined, undefined])
  agent.agent_info = mine
  expect(bound()).toEqual(['ming@tolvo.example', { nickName: 'Ming' }])

  clearOtherBindings(other)
  // Looks into the storage itself, since a read couldn't tell a deleted entry from a hidden one.
  expect([kept.has('email'), kept.has('userInfo')]).toEqual([false, false])
})

it('a payout account without a name and a picture has empty texts for them', async () => {
  const { agent } = await start()
  agent.setCarRefundOpenid('o1')
  expect(agent.car_refund_info).toEqual({ openid: 'o1', name: '', avatar: '' })
})

describe('the store', () => {
  /** An area with these pages. Each page has one operation, whose id is ten times the page's. */
  const rule = (id: number, key: string, children: [number, string][] = []): Rule => ({
    rule_id: id,
    rule_key: key,
    children: children.map(([rule_id, rule_key]) => ({
      rule_id,
      rule_key,
      children: [{ rule_id: rule_id * 10, rule_key: `${rule_key}Add`, rule_action: '新增', rule_action_us: 'Add' }],
    })),
  })

  it('keeps the granted ids through a restart', async () => {
    const first = await start()
    expect(first.store.rule_ids).toEqual([])
    first.store.pushRuleIds(0)
    expect(first.store.ruleArr).toBe('agent')
    const second = await start(Object.fromEntries(first.kept))
    expect(second.store.rule_ids).toBe(0)
    // The account level is 1 here as well, so the type alone decides: the text "0" fails `ids ===
    // 0` and is no array either.
    expect((await start({ rule_ids: '"0"' })).store.ruleArr).toEqual([]) // only the number 0 grants everything
  })

  it('lists the areas, pages, shortcuts and operations that a sub-account may use', async () => {
    const { store } = await start()
    store.setAccountLevel(2)
    // Page 13 is not granted, and page 31 is, but its area 3 isn't, so `ruleArr` lists neither.
    // 110 is the operation of page 11. Page 21 is granted without its operation 210, so
    // `nowManagementRule` is empty for it.
    store.pushRuleIds([1, 11, 12, 110, 2, 21, 22, 31])
    store.pushRule([
      rule(1, 'sale', [
        [11, 'a'],
        [12, 'coupon'],
        [13, 'x'],
      ]),
      rule(2, 'stock', [
        [21, 'b'],
        [22, 'c'],
      ]),
      rule(3, 'hidden', [[31, 'y']]),
    ])
    expect(store.ruleArr).toEqual(['sale', 'a', 'coupon', 'stock', 'b', 'c'])

    const group = (key: string, ...keys: string[]): ManagementModule => ({
      key,
      managementList: keys.map(entry => ({ key: entry, isShow: true, image: '', title: entry, url: '' })),
    })
    // Four shortcuts are granted: a, coupon, b and c. (3 - 4 % 3) % 3 = 2 blank ones complete the
    // second row.
    store.setManagement([group('sale', 'a', 'coupon', 'x'), group('stock', 'b', 'c'), group('hidden', 'y')])
    // The preferred shortcut is first. Blank ones fill the last row of three.
    expect(store.indexManagement.map(entry => entry.key)).toEqual(['coupon', 'a', 'b', 'c', '', ''])

    store.setNowManagement('a')
    expect(store.nowManagementRule).toEqual([{ key: 'aAdd', title: '新增', enTitle: 'Add' }])
    store.setNowManagement('b')
    expect(store.nowManagementRule).toEqual([])
  })

  it('aborts a request in flight only once, and none that has ended', async () => {
    const { store } = await start()
    const abort = vi.fn()
    store.saveRequest({ abort })
    // The call at the end of the line runs the function that `saveRequest` returned, so this
    // request is unregistered before `cancelRequest` could abort it.
    store.saveRequest({ abort: () => expect.unreachable('the request has ended') })()
    store.cancelRequest()
    store.cancelRequest()
    expect(abort).toHaveBeenCalledOnce()
  })
})
