import { describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openApp, type Setup } from '@kit'
import { langOptions } from '@/language/options'
import { agent, getAgent, setAgent } from '@/session/agent'
import { decrypt } from '@/session/cipher'
import { store } from '@/session/store'
import '@/ui/form/typing' // the app loads it shortly after its first page
import { makeWorld, type World } from '../../../stand-in/world'

const path = '/nomall/wx/agent_login'

async function openSignIn(setup: Setup & Partial<World> = {}) {
  const app = await openApp('pages/login/login', { as: null, ...setup })
  return {
    ...app,
    async signIn(username: string, password: string) {
      await app.fill('pages.login.pleaseFillInAccount', username)
      await app.fill('pages.login.pleaseFillInPassword', password)
      await app.tap('pages.login.signIn')
    },
  }
}

it("signs in and opens home, and keeps the password only in the phone's secrets", async () => {
  const kept: string[] = []
  const app = await openSignIn({
    phone: { secrets: { read: async () => undefined, write: async (name, secret) => void kept.push(name, secret) } },
  })
  await app.signIn(' demo ', ' secret1 ')
  await app.at('pages/index/index')

  const { jm, ...others } = app.sent(path)!
  expect(JSON.parse(decrypt(jm!))).toEqual({ agent_openid: 'openid', password: 'secret1', username: 'demo' })
  expect(others).toEqual({ os: '3' })
  expect(getAgent()).toMatchObject({ username: 'demo', sign_out: 1, agent_id: 7 })
  expect(store.ruleArr).toBe('agent')
  expect(kept).toEqual(['demo', 'secret1'])
  expect(JSON.stringify({ ...localStorage }) + JSON.stringify(getAgent())).not.toContain('secret1')
})

describe('a failed sign-in shows the reason, and stores nothing', () => {
  it.each([
    ['a wrong password', () => ({ state: 0, msg: '账号或者密码错误' }), 'pages.login.passwordError'],
    ['a wrong captcha', () => ({ state: 0, msg: '验证码错误' }), 'pages.login.codeError'],
    ["a reason in the server's own words", () => ({ state: 0, msg: '账号已停用' }), '账号已停用'],
    ['an HTML error page', () => new Response('<h1>502</h1>', { status: 502 }), 'own.request.unusable'],
    ['a reply without a record', () => ({ state: 1, data: { list: [] } }), 'own.request.unusable'],
    ['a record without a token', () => ({ state: 1, data: { list: { agent_id: 7 } } }), 'own.request.unusable'],
    ['no connection', () => Promise.reject(new TypeError('no connection')), 'own.request.failed'],
  ])('%s', async (_, reply, text) => {
    const app = await openSignIn({ replies: { [path]: reply } })
    await app.signIn('demo', 'nonsense')
    await app.see(text)
    await app.at('pages/login/login')
    expect(getAgent()).toEqual({})
    await app.tap('pages.login.signIn')
    await expect.poll(() => app.requests(path)).toHaveLength(2)
  })

  it('an empty field', async () => {
    const app = await openSignIn()
    await app.tap('pages.login.signIn')
    await app.see('pages.login.pleaseFillInAccount')
    await app.fill('pages.login.pleaseFillInAccount', 'demo')
    await app.tap('pages.login.signIn')
    await app.see('pages.login.pleaseFillInPassword')
    expect(app.requests(path)).toEqual([])
  })

  it('a sub-account without rights, after which another account can sign in', async () => {
    const app = await openSignIn()
    await app.signIn('guest', 'guest12')
    await app.see('pages.login.noPermissionsSet')
    expect([getAgent(), agent.agent_info.token]).toEqual([{}, ''])
    await app.signIn('demo', 'secret1')
    await app.at('pages/index/index')
  })
})

it('moves from the account to the password on Enter, without an error', async () => {
  const app = await openSignIn()
  await app.fill('pages.login.pleaseFillInAccount', 'demo')
  await app.press('Enter')
  expect(document.activeElement).toMatchObject({ name: 'password', type: 'password' })
  expect([app.shows('pages.login.pleaseFillInPassword'), document.querySelector('[aria-invalid=true]')]).toEqual([
    false,
    null,
  ])
  await userEvent.keyboard('secret1{Enter}')
  await app.at('pages/index/index')
})

it('sends one request on a double tap', async () => {
  const app = await openSignIn()
  const late = app.hold(path)
  await app.signIn('demo', 'secret1')
  await app.tap('pages.login.signIn')
  late.reply({ state: 0, msg: '账号已停用' })
  await app.see('账号已停用')
  expect(app.requests(path)).toHaveLength(1)
})

describe('signing in automatically', () => {
  const last = { agent_id: 7, identity: 1, account_level: 1, token: '', username: 'demo' }
  const keeps = (secret?: string) => ({
    secrets: { read: async (name: string) => (name === 'demo' ? secret : undefined), write: async () => undefined },
  })

  it.each([
    { what: 'works with a stored password', sign_out: 1, secret: 'secret1', ends: 'pages/index/index', requests: 1 },
    {
      what: 'is skipped if the user has signed out',
      sign_out: 0,
      secret: 'secret1',
      ends: 'pages/login/login',
      requests: 0,
    },
    {
      what: 'is skipped without a stored password',
      sign_out: 1,
      secret: undefined,
      ends: 'pages/login/login',
      requests: 0,
    },
  ])('$what', async ({ sign_out, secret, ends, requests }) => {
    const app = await openApp('profile/bank/bank', { phone: keeps(secret) })
    setAgent({ ...last, sign_out })
    await app.relaunch('pages/login/login')
    await app.at(ends)
    expect(app.requests(path)).toHaveLength(requests)
  })

  it('continues the session without a stored password, as long as the server knows its token', async () => {
    const app = await openApp('profile/bank/bank', { phone: keeps() })
    setAgent({ ...last, token: 'story-token', sign_out: 1 })
    await app.relaunch('pages/login/login')
    await app.at('pages/index/index')
    delete app.world.tokens['story-token']
    await app.relaunch('managementItem_2/machineGroup/machineGroup')
    await app.at('pages/login/login')
    expect(app.requests(path)).toEqual([])
  })

  it('fills in only the name if no password is stored, and leaves the stored record unchanged', async () => {
    const app = await openApp('profile/bank/bank', { phone: keeps() })
    const stored = { ...last, sign_out: 1, avatarUrl: '/me.png' }
    setAgent(stored)
    await app.relaunch('pages/login/login')
    await app.see('pages.login.pleaseFillInPassword')
    await expect.poll(() => (document.activeElement as HTMLInputElement).name).toBe('password')
    expect(document.querySelector('[aria-invalid=true]')).toBeNull() // the user hasn't typed anything yet
    await app.tap('demo')
    expect(getAgent()).toEqual(stored)
  })
})

it("uses identity 4 for an account of level 4, but stores the server's identity", async () => {
  const [main] = makeWorld().accounts
  const app = await openSignIn({
    accounts: [{ ...main!, record: { ...main!.record, account_level: 4, rule_id: [8, 9] } }],
  })
  await app.signIn('demo', 'secret1')
  await app.at('pages/index/index')
  expect(agent.agent_info).toMatchObject({ identity: 4, account_id: 0 })
  expect(getAgent().identity).toBe(1)
})

it('switches all texts to another language at once, and remembers it', async () => {
  const app = await openSignIn()
  await app.see('仅供运营商使用 v')
  await app.tap('中文')
  for (const { name } of langOptions) await app.see(name)
  await app.tap('Français')
  await app.tap('common.confirm')
  await app.see('Connexion')
  expect(app.shows('仅供运营商使用')).toBe(false)
  expect(localStorage.lang).toBe('4')
})
