import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { entries, nav } from '@/navigation/pageStack'
import { usePhone, type phone } from '@/platform/phone'
import { agent, getAgent, setAgent, type SessionRecord } from '@/session/agent'
import { openCipher } from '@/session/cipher'
import { clearAccountData } from '@/session/endSession'
import { store } from '@/session/store'
import { clearNotices, notice } from '@/ui/notice'
import { createGoodsCargoWayNew, createSauceChannelGoods } from './lanes'
import { userWithdrawal } from './account'
import { remoteOutGoods } from './machines'
import { changeOfflineCard, createOfflineCard } from './members'
import { bare, get, list, one, post, put, read, orElse, orNone, whyLost, type Answer } from './operation'
import { carOrderCancel, orderRefund, refuseRefund } from './orders'
import { inSameGroup, download, abortable, request } from './request'
import { replenishMachine } from './restocking'
import { upload, upload_progress, uploads } from './uploads'

vi.hoisted(() => vi.stubGlobal('location', new URL('http://server')))
vi.mock('@/navigation/pageStack', () => ({ nav: { coverWithSignIn: vi.fn() }, entries: [] }))

await openCipher()

const signedIn: SessionRecord = { identity: 1, agent_id: 7, account_id: 12, account_level: 2, token: 'token' }
const tokenFailure = 'own.request.signedOut'
const machines = read('/machines', 'place', list())
const rename = put('/machines/name', 'place')

/** The server's reply. By default, an empty list. */
let respond: (init: RequestInit) => Promise<Response> | Response
/** The requests that have reached the server. */
let sent: { address: string; fields: Record<string, string>; headers: Record<string, string> }[]

beforeEach(() => {
  vi.useFakeTimers()
  agent.agent_info = { ...signedIn }
  usePhone({ sendChange: (...change) => fetch(...change) })
  clearNotices()
  entries.length = 0
  sent = []
  respond = () => Response.json({ state: 1, msg: '', data: { list: [] } })
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const fields = new URLSearchParams(init.body ? (init.body as string) : new URL(address).search)
    sent.push({ address, fields: Object.fromEntries(fields), headers: init.headers as Record<string, string> })
    if (sent.length > 50) throw new Error('a request is repeated endlessly') // the test would hang
    return respond(init)
  })
})
afterEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
})

/** A server that never replies. */
const neverReply = ({ signal }: RequestInit) =>
  new Promise<Response>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason as Error)))

const clerk = { ...signedIn, identity: 2 }
const restocking = '/nomall/replenishorders/index'

// `os`: the kind of client, 3 for this app.
it.each<{ name: string; as?: SessionRecord; url: string; data?: object; fields: object }>([
  { name: "the session's account", url: '/any', fields: { account_id: '12', account_level: '2', os: '3' } },
  {
    name: "the session's account, not the caller's",
    url: '/any',
    data: { account_id: 5, account_level: 1 },
    fields: { account_id: '12', account_level: '2', os: '3' },
  },
  {
    name: "the caller's account to operations on accounts",
    url: '/nomall/account/account_role',
    data: { account_id: 5 },
    fields: { account_id: '5', os: '3' },
  },
  {
    name: "the operator's main account if a clerk reads restocking orders",
    as: clerk,
    url: restocking,
    fields: { account_id: '0', account_level: '1', os: '3' },
  },
  {
    name: "a clerk's own account with everything else",
    as: clerk,
    url: '/any',
    fields: { account_id: '12', account_level: '2', os: '3' },
  },
  {
    name: "the session's account if a user who isn't a clerk reads restocking orders",
    url: restocking,
    fields: { account_id: '12', account_level: '2', os: '3' },
  },
  {
    name: "the caller's `os`",
    url: '/nomall/account/account_role',
    data: { os: 2 },
    fields: { os: '2' },
  },
  {
    name: "the app's `os` if the caller's is 0",
    url: '/nomall/account/account_role',
    data: { os: 0 },
    fields: { os: '3' },
  },
  {
    name: 'no `os` to coupon operations',
    url: '/nomall/Coupon/index',
    fields: { account_id: '12', account_level: '2' },
  },
  {
    name: 'empty texts and zeros, but not null or undefined',
    url: '/nomall/account/account_role',
    data: { empty: '', zero: 0, none: null, missing: undefined },
    fields: { empty: '', zero: '0', os: '3' },
  },
])('sends $name', async ({ as = signedIn, url, data = {}, fields }) => {
  agent.agent_info = as
  for (const method of ['GET', 'POST'] as const) await request({ url, method, data: { ...data } })
  expect(sent.map(one => one.fields)).toEqual([fields, fields])
  expect(sent[1]!.headers).toEqual({
    Authorization: 'token',
    'Content-Type': 'application/x-www-form-urlencoded',
  })
})

it('escapes the special characters of encrypted texts', async () => {
  await post('/nomall/wx/agent_login', 'jm')({ jm: 'a+b/c== &d' })
  expect(sent[0]!.fields).toEqual({ jm: 'a+b/c== &d', os: '3' })
})

it('signs in and checks for a new version without a token', async () => {
  agent.agent_info = {}
  await post('/nomall/wx/agent_login', 'jm')({ jm: 'x' })
  await get('/apk/agent/release_v1/version.json', '')()
  expect(sent.map(one => one.headers.Authorization)).toEqual([undefined, undefined])
  expect(sent[1]!.address).toBe('http://server/apk/agent/release_v1/version.json?os=3')
})

it("doesn't send a change without a token, and opens the sign-in page after 1.5 s", async () => {
  agent.agent_info.token = ''
  expect(await rename({ place: 1 })).toMatchObject({ ok: false, state: -1, msg: tokenFailure, lost: 'signed out' })
  expect(sent).toEqual([])
  expect(notice.value).toMatchObject({ text: tokenFailure })
  expect(nav.coverWithSignIn).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
})

/** The server's reply to an invalid or expired token. */
const rejectToken = () => Response.json({ status: 1003 })

it('opens the sign-in page if the token has expired, and removes the stored token', async () => {
  setAgent(signedIn)
  respond = rejectToken
  expect(await rename({ place: 1 })).toMatchObject({ ok: false, lost: 'signed out' })
  expect(getAgent()).toEqual({ ...signedIn, token: '' })
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
})

it.each([
  {
    name: 'another account has signed in before the reply arrives',
    before: () => void (agent.agent_info = { ...signedIn, account_id: 13, token: 'new' }),
  },
  {
    name: 'the user has signed in again since the reply',
    after: () => void (agent.agent_info = { ...signedIn, token: 'new' }),
  },
  {
    name: 'the sign-in page is open already',
    after: () => void entries.push({ address: 'pages/login/login' } as (typeof entries)[number]),
  },
])("doesn't open the sign-in page for an expired token if $name", async ({ before, after }) => {
  respond = () => {
    before?.()
    return rejectToken()
  }
  expect(await rename({ place: 1 })).toMatchObject({ lost: 'signed out' })
  after?.()
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).not.toHaveBeenCalled()
})

it('removes an expired token, but not the newer session of another tab', async () => {
  respond = () => {
    setAgent({ ...signedIn, token: 'of the other tab' })
    return rejectToken()
  }
  await rename({ place: 1 })
  expect(getAgent()).toEqual({ ...signedIn, token: 'of the other tab' })
  expect(agent.agent_info.token).toBe('')
})

it('ignores an expired token if the user has signed out since', async () => {
  respond = () => {
    entries.push({ address: 'pages/login/login' } as (typeof entries)[number])
    setAgent({ ...signedIn, sign_out: 0 }) // 0: signed out
    return rejectToken()
  }
  await rename({ place: 1 })
  expect(getAgent()).toEqual({ ...signedIn, sign_out: 0 })
  expect(notice.value).toBeUndefined()
})

describe('if the session has expired', () => {
  /** The only token that the server accepts. None until `signIn`. */
  let validToken: string | undefined
  beforeEach(() => {
    validToken = undefined
    respond = ({ headers }) =>
      (headers as Record<string, string>).Authorization === validToken
        ? Response.json({ state: 1, data: { list: [{ place: 'Hall' }] } })
        : rejectToken()
  })
  const signIn = (token = 'new') => void (agent.agent_info = { ...signedIn, token: (validToken = token) })

  it.each([
    { name: 'with a new token', token: 'token', tokens: ['token', 'new'] },
    { name: 'with the same token', token: 'token', tokens: ['token', 'token'] },
    { name: 'after the token was removed', token: '', tokens: ['new'] },
  ])('a read waits without a timeout until the user has signed in again $name', async ({ token, tokens }) => {
    agent.agent_info.token = token
    const reading = machines({ place: 1 })
    await vi.advanceTimersByTimeAsync(600_000)
    expect(await Promise.race([reading, 'waiting'])).toBe('waiting')
    signIn(tokens.at(-1))
    expect(await reading).toMatchObject({ ok: true, value: [{ place: 'Hall' }] })
    expect(sent.map(({ headers }) => headers.Authorization)).toEqual(tokens)
    expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
  })

  // The expired token is 'token', which the server may issue again.
  it.each(['new', 'token'])(
    'an idempotent change is resent if the user has already signed in again, with the token "%s"',
    async token => {
      const reply = respond
      respond = async init => {
        const refusal = await reply(init)
        if (!validToken) signIn(token)
        return refusal
      }
      expect(await rename({ place: 1 })).toMatchObject({ ok: true })
      expect(sent).toHaveLength(2)
      expect(agent.agent_info.token).toBe(token)
    },
  )

  type Change = [what: string, send: () => Promise<Answer<void>>]
  const modules = import.meta.glob<object>(['./*.ts', '!./*.test.ts'], { eager: true })
  /** All operations that create or delete something. */
  const creationsAndDeletions = Object.values(modules)
    .flatMap(module => Object.entries(module) as Change[])
    .filter(([name]) => /^(?:add(?!To)|create|del|delete)[A-Z]|Del$/.test(name))

  it.each<Change>([
    ...creationsAndDeletions,
    [
      'a payout',
      () => userWithdrawal({ amount: 5, uid: '', openid: 'o', pass: 'x', type: 1, name: '', number: '', style: 1 }),
    ],
    ['a refund', () => orderRefund({ orders_id: 1, type: 1, orders_refund_money: 5 })],
    ['the refusal of a refund', () => refuseRefund({ orders_id: 1, type: 1 })],
    ['the cancellation of a ride', () => carOrderCancel({ type: 9, orders_out: 'DD1' })],
    ['the creation of a pick-up code', () => createOfflineCard({ code: 'A', vali_time: '2026-01-01' })],
    ['the restocking of machines', () => replenishMachine({ machine_id: 1 })],
    [
      'the first goods of a lane',
      () => {
        const prices = { price: 1, prom_price: 0, menb_price: 0, cost_price: 0, rate: 0 }
        const amounts = { stock: 0, capacity: 1, warn: 0 }
        const lane = { name: '01', show_name: '01', state: 1, machine_id: 1, channel_id: 0, master_id: 1 }
        return createGoodsCargoWayNew({ ...lane, ...amounts, ...prices })
      },
    ],
    [
      'the first sauce of a lane',
      () => {
        const prices = { price: 1, prom_price: 0, menb_price: 0, cost_price: 0, cold_price: 0, rate: 0 }
        const amounts = { stock: 0, capacity: 38, warn: 0, size: 0, water_size: 0 }
        const lane = { name: '121', show_name: '121', state: 1, machine_id: 1, master_id: 1 }
        return createSauceChannelGoods({ ...lane, ...amounts, ...prices })
      },
    ],
    ['the cancellation of pick-up codes', () => changeOfflineCard({ id: 'A' })],
    [
      'a command to dispense goods',
      () => remoteOutGoods({ code: 'A', channel_name: '01', shopp_arr: null, goods_num: 1 }),
    ],
  ])('%s is not resent after the user has signed in again', async (_, send) => {
    const reply = respond
    respond = async init => {
      const refusal = await reply(init)
      signIn()
      return refusal
    }
    expect(await send()).toMatchObject({ lost: 'signed out' })
    expect(sent).toHaveLength(1)
  })

  it.each([{ account_id: 13 }, { agent_id: 8 }, { staff_id: 31 }])(
    'an idempotent change is not resent by another account, which has the %j',
    async other => {
      const reply = respond
      respond = async init => {
        const refusal = await reply(init)
        signIn()
        agent.agent_info = { ...agent.agent_info, ...other }
        return refusal
      }
      expect(await rename({ place: 1 })).toMatchObject({ lost: 'signed out' })
      expect(sent).toHaveLength(1)
    },
  )

  it('a waiting read is aborted by its caller, or if another account signs in', async () => {
    const [reading, endableReading] = [machines({ place: 1 }), abortable(() => machines({ place: 2 }))]
    await vi.advanceTimersByTimeAsync(0)
    endableReading.end()
    expect(await endableReading.answer).toMatchObject({ lost: 'aborted' })
    clearAccountData() // runs before another account signs in
    signIn()
    expect(await reading).toMatchObject({ lost: 'aborted' })
    expect(sent).toHaveLength(2)
  })
})

describe('a change', () => {
  const add = post('/machines/add', 'place')

  it('is sent by `phone.sendChange`, with the time of the last reply and whether it may be resent', async () => {
    const changes: Parameters<typeof phone.sendChange>[] = []
    usePhone({
      sendChange(...change) {
        changes.push(change)
        return fetch(...change)
      },
    })
    for (const operation of [machines, rename, add]) {
      await operation({ place: 1 })
      const heardAt = Date.now()
      vi.advanceTimersByTime(5000)
      await add({ place: 2 })
      expect(changes.at(-1)).toEqual([
        'http://server/machines/add',
        expect.objectContaining({ method: 'POST', heardAt }),
      ])
    }
    // The read `machines` isn't among them. Only `rename` is idempotent.
    expect(changes.map(([, { again }]) => again)).toEqual([false, true, false, false, false])
  })

  it("is not sent if the server can't be reached, nor is a read that prepares it", async () => {
    usePhone({ sendChange: () => Promise.reject(new DOMException('nothing was sent', 'AbortError')) })
    const preparing = abortable(() => machines({ place: 1 }), { forChange: true })
    for (const answer of [await add({ place: 1 }), await preparing.answer])
      expect([answer.lost, whyLost(answer)]).toEqual(['aborted', 'own.request.failed'])
    expect(sent).toEqual([])
  })
})

it('aborts a request after a minute without a reply', async () => {
  respond = neverReply
  const reading = machines({ place: 1 })
  await vi.advanceTimersByTimeAsync(59_999)
  expect(await Promise.race([reading, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await reading).toMatchObject({ ok: false, lost: 'failed' })
})

it('aborts a download only after a minute without new data', async () => {
  const pauses = [40_000, 40_000, 70_000]
  respond = ({ signal }) =>
    new Response(
      new ReadableStream<Uint8Array>({
        start: stream => signal!.addEventListener('abort', () => stream.error(signal!.reason)),
        pull: stream =>
          new Promise(resolve =>
            setTimeout(() => resolve(signal!.aborted ? undefined : stream.enqueue(new Uint8Array(5))), pauses.shift()),
          ),
      }),
    )
  const progress: number[] = []
  const loading = download({ url: '/app.apk', onProgress: received => progress.push(received) }).catch(() => 'aborted')
  await vi.advanceTimersByTimeAsync(139_999) // the last data arrives after 80 s
  expect(await Promise.race([loading, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await loading).toBe('aborted')
  expect(progress).toEqual([5, 10])
})

const picture = { url: '/uploads', name: 'image', file: new File(['x'], 'a.png') }
it.each([
  ['an unusable reply if the browser hides it (CORS)', Response.error(), 'own.request.unusable'],
  ["no connection if the server can't be reached", undefined, 'own.request.failed'],
])('reports %s', async (_, hiddenReply, message) => {
  respond = ({ mode }) => {
    if (hiddenReply && mode === 'no-cors') return hiddenReply
    throw new TypeError('Failed to fetch')
  }
  const elsewhere = { https: 'https://bills.example' }
  for (const ask of [read('/bills', '', list(), elsewhere), post('/bills', '', bare(), elsewhere)]) {
    const got = await ask()
    expect([got.lost, whyLost(got)]).toEqual(['failed', message])
  }
})

/** Each upload progresses at these moments, in ms, and never ends. */
const uploadSlowly = (...moments: number[]) =>
  usePhone({
    sendForm: (_, __, { signal, onProgress }) =>
      new Promise((___, reject) => {
        for (const moment of moments) setTimeout(onProgress, moment)
        signal.addEventListener('abort', () => reject(signal.reason as Error))
      }),
  })

it.each([
  ['image', uploads, { list: '/1.png' }],
  ['file', upload_progress, { list: '/1.png' }],
  ['file', upload_progress, { list: '', url: '/1.png' }],
])('sends a picture as "%s", and finds its path in the reply', async (name, send, data) => {
  let form = new FormData()
  usePhone({
    async sendForm(_, body) {
      form = body
      return Response.json({ state: 1, data })
    },
  })
  expect(await send(picture.file)).toMatchObject({ ok: true, value: '/1.png' })
  expect(form.getAll(name).at(-1)).toBeInstanceOf(File)
})

it('aborts an upload only after a minute without progress', async () => {
  uploadSlowly(50_000, 100_000)
  const uploading = upload(picture).catch(() => 'aborted')
  await vi.advanceTimersByTimeAsync(159_999)
  expect(await Promise.race([uploading, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await uploading).toBe('aborted')
})

it('`store.cancelRequest` aborts all reads that are not `spared`, but no changes or uploads', async () => {
  respond = neverReply
  uploadSlowly()
  const pending = [machines({ place: 1 }), machines({ place: 2 })]
  const staying = [
    rename({ place: 1 }),
    upload(picture).catch(() => 'failed'),
    abortable(() => machines({ place: 3 }), { spared: true }).answer,
  ]
  store.cancelRequest()
  expect(await Promise.all(pending)).toMatchObject([{ lost: 'aborted' }, { lost: 'aborted' }])
  expect(await Promise.race([...staying, 'waiting'])).toBe('waiting')
})

it('`abortable` aborts only its own read, and no change', async () => {
  respond = neverReply
  const reading = abortable(() => machines({ place: 1 }))
  const saving = abortable(() => rename({ place: 1 }))
  const otherReading = machines({ place: 2 })
  reading.end()
  saving.end()
  expect(await reading.answer).toMatchObject({ lost: 'aborted' })
  expect(await Promise.race([saving.answer, otherReading, 'waiting'])).toBe('waiting')
})

it.each<[what: string, ask: () => Promise<Answer<unknown>>, outcomes: unknown[]]>([
  [
    '`orNone` turns state 0 into a success, but no other state and no lost reply',
    () => orNone(machines({ place: 1 }), []),
    [true, 'refused', 'failed'],
  ],
  [
    '`orNone` leaves state 0 a failure if the page had data',
    () => orNone(machines({ place: 1 }), [], true),
    ['refused', 'refused', 'failed'],
  ],
  [
    '`orElse` turns any refusal into a success, but no lost reply',
    () => orElse(machines({ place: 1 }), []),
    [true, true, 'failed'],
  ],
])('%s', async (_, ask, expected) => {
  const outcomes: unknown[] = []
  for (const state of [0, 2, undefined]) {
    respond = () => Response.json({ state })
    const { ok, lost } = await ask()
    outcomes.push(ok || lost || 'refused')
  }
  expect(outcomes).toEqual(expected)
})

it('`abortable` also aborts a later read that is sent through `inSameGroup`', async () => {
  const steps = abortable(async () => {
    const ask = inSameGroup()
    await machines({ place: 1 })
    respond = neverReply
    return ask(() => machines({ place: 2 }))
  })
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  steps.end()
  expect(await steps.answer).toMatchObject({ lost: 'aborted' })
})

it("sends the signed-in operator's `agent_id` unless the caller passes one", async () => {
  const places = read('/places', 'agent_id')
  await places()
  await places({ agent_id: 0 })
  await places({ agent_id: '' })
  expect(sent.map(one => one.fields.agent_id)).toEqual(['7', '0', ''])
})

const html = () => new Response('<h1>Bad gateway</h1>', { status: 502 })
const breakConnection = () => {
  throw new TypeError('fetch failed')
}
it.each<{ name: string; reply: () => Response; fails: object }>([
  {
    name: 'a refusal',
    reply: () => Response.json({ state: 0, msg: 'no' }),
    fails: { state: 0, msg: 'no', http: 200 },
  },
  { name: 'an HTML page', reply: html, fails: { lost: 'failed', msg: '', http: 502 } },
  { name: 'an empty reply', reply: () => new Response(''), fails: { lost: 'failed' } },
  { name: 'null', reply: () => Response.json(null), fails: { lost: 'failed' } },
  {
    name: "a gateway's own JSON",
    reply: () => Response.json({ message: 'upstream timed out' }, { status: 504 }),
    fails: { lost: 'failed', http: 504 },
  },
  {
    name: 'a text in place of a list or record',
    reply: () => Response.json({ state: 1, data: { list: 'x' } }),
    fails: { lost: 'failed' },
  },
  { name: 'a broken connection', reply: breakConnection, fails: { lost: 'failed' } },
])('reports $name as a failure', async ({ reply, fails }) => {
  respond = reply
  for (const read of [list(), one()]) {
    const got = await post('/machines', '', read)()
    expect(got).toMatchObject({ ok: false, ...fails })
    expect('lost' in got).toBe('lost' in fails)
  }
})
