import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { entries, nav } from '@/navigation/pageStack'
import { usePhone, type phone } from '@/platform/phone'
import { agent, getAgent, setAgent, type SessionRecord } from '@/session/agent'
import { openCipher } from '@/session/cipher'
import { clearAccountData } from '@/session/endSession'
import { store } from '@/session/store'
import { clearNotices, notice } from '@/ui/notice'
import { remoteOutGoods } from './machines'
import { changeOfflineCard, createOfflineCard } from './members'
import { bare, get, list, one, post, put, read, orNone, whyLost, type Answer } from './operation'
import { carOrderCancel, orderRefund, refuseRefund } from './orders'
import { continued, download, endable, request } from './request'
import { upload } from './uploads'

vi.hoisted(() => vi.stubGlobal('location', new URL('http://server')))
vi.mock('@/navigation/pageStack', () => ({ nav: { coverWithSignIn: vi.fn() }, entries: [] }))

await openCipher()

const signedIn: SessionRecord = { identity: 1, agent_id: 7, account_id: 12, account_level: 2, token: 'token' }
const tokenFailure = 'own.request.signedOut'
const machines = read('/machines', 'place', list())
const rename = put('/machines/name', 'place')

/** What the server does with a request; what it got is in `sent`. */
let answer: (init: RequestInit) => Promise<Response> | Response
let sent: { address: string; fields: Record<string, string>; headers: Record<string, string> }[]

beforeEach(() => {
  vi.useFakeTimers()
  agent.agent_info = { ...signedIn }
  usePhone({ sendChange: (...change) => fetch(...change) })
  clearNotices()
  entries.length = 0
  sent = []
  answer = () => Response.json({ state: 1, msg: '', data: { list: [] } })
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const fields = new URLSearchParams(init.body ? (init.body as string) : new URL(address).search)
    sent.push({ address, fields: Object.fromEntries(fields), headers: init.headers as Record<string, string> })
    return answer(init)
  })
})
afterEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
})

/** A server that answers only when the request is given up. */
const silence = ({ signal }: RequestInit) =>
  new Promise<Response>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason as Error)))

const clerk = { ...signedIn, identity: 2 }
const restocking = '/nomall/replenishorders/index'

it.each<{ name: string; as?: SessionRecord; url: string; data?: object; fields: object }>([
  { name: 'the account of the session', url: '/any', fields: { account_id: '12', account_level: '2', os: '3' } },
  {
    name: "the session's account in place of the caller's",
    url: '/any',
    data: { account_id: 5, account_level: 1 },
    fields: { account_id: '12', account_level: '2', os: '3' },
  },
  {
    name: "the caller's account where the path is about accounts",
    url: '/nomall/account/account_role',
    data: { account_id: 5 },
    fields: { account_id: '5', os: '3' },
  },
  {
    name: "the main account where a clerk reads the operator's restocking orders",
    as: clerk,
    url: restocking,
    fields: { account_id: '0', account_level: '1', os: '3' },
  },
  {
    name: "an operator's own account there",
    url: restocking,
    fields: { account_id: '12', account_level: '2', os: '3' },
  },
  {
    name: "the caller's client kind",
    url: '/nomall/account/account_role',
    data: { os: 2 },
    fields: { os: '2' },
  },
  {
    name: "the app's client kind where the caller's is 0",
    url: '/nomall/account/account_role',
    data: { os: 0 },
    fields: { os: '3' },
  },
  {
    name: 'no client kind on some paths',
    url: '/nomall/Coupon/index',
    fields: { account_id: '12', account_level: '2' },
  },
  {
    name: 'empty texts and zeros, but no fields without a value',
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

it('keeps the plus signs of enciphered texts and of words', async () => {
  await post('/nomall/wx/agent_login', 'jm')({ jm: 'a+b/c== &d' })
  expect(sent[0]!.fields).toEqual({ jm: 'a+b/c== &d', os: '3' })
})

it('signs in and looks for a new version without a session', async () => {
  agent.agent_info = {}
  await post('/nomall/wx/agent_login', 'jm')({ jm: 'x' })
  await get('/apk/agent/release_v1/version.json', '')()
  expect(sent.map(one => one.headers.Authorization)).toEqual([undefined, undefined])
  expect(sent[1]!.address).toBe('http://server/apk/agent/release_v1/version.json?os=3')
})

it('leads to the sign-in page instead of sending without a token', async () => {
  agent.agent_info.token = ''
  expect(await rename({ place: 1 })).toMatchObject({ ok: false, state: -1, msg: tokenFailure, lost: 'signed out' })
  expect(sent).toEqual([])
  expect(notice.value).toMatchObject({ text: tokenFailure })
  expect(nav.coverWithSignIn).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
})

it('leads to the sign-in page when the server no longer knows the token, and forgets the stored one', async () => {
  setAgent(signedIn)
  answer = () => Response.json({ status: 1003 })
  expect(await rename({ place: 1 })).toMatchObject({ ok: false, lost: 'signed out' })
  expect(getAgent()).toEqual({ ...signedIn, token: '' })
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
})

it.each([
  {
    name: 'who has signed in as somebody else before the reply came',
    before: () => void (agent.agent_info = { ...signedIn, account_id: 13, token: 'new' }),
  },
  {
    name: 'who has signed in again since',
    after: () => void (agent.agent_info = { ...signedIn, token: 'new' }),
  },
  {
    name: 'who is typing on the sign-in page already',
    after: () => void entries.push({ address: 'pages/login/login' } as (typeof entries)[number]),
  },
])('leaves a user alone $name', async ({ before, after }) => {
  answer = () => {
    before?.()
    return Response.json({ status: 1003 })
  }
  expect(await rename({ place: 1 })).toMatchObject({ lost: 'signed out' })
  after?.()
  await vi.advanceTimersByTimeAsync(1500)
  expect(nav.coverWithSignIn).not.toHaveBeenCalled()
})

it('leaves alone the session that another tab has made since', async () => {
  answer = () => {
    setAgent({ ...signedIn, token: 'of the other tab' })
    return Response.json({ status: 1003 })
  }
  await rename({ place: 1 })
  expect(getAgent()).toEqual({ ...signedIn, token: 'of the other tab' })
  expect(agent.agent_info.token).toBe('')
})

it('a late token failure changes nothing for a user who has switched account', async () => {
  answer = () => {
    entries.push({ address: 'pages/login/login' } as (typeof entries)[number])
    setAgent({ ...signedIn, sign_out: 0 })
    return Response.json({ status: 1003 })
  }
  await rename({ place: 1 })
  expect(getAgent()).toEqual({ ...signedIn, sign_out: 0 })
  expect(notice.value).toBeUndefined()
})

describe('what meets the end of the session', () => {
  /** The server knows one token, and at first none. */
  let known: string | undefined
  beforeEach(() => {
    known = undefined
    answer = ({ headers }) =>
      Response.json(
        (headers as Record<string, string>).Authorization === known
          ? { state: 1, data: { list: [{ place: 'Hall' }] } }
          : { status: 1003 },
      )
  })
  const signIn = (token = 'new') => void (agent.agent_info = { ...signedIn, token: (known = token) })

  it.each([
    { name: 'the server no longer knows the token', token: 'token', tokens: ['token', 'new'] },
    { name: 'it gives the same token again', token: 'token', tokens: ['token', 'token'] },
    { name: 'there is no token', token: '', tokens: ['new'] },
  ])('a question is asked again after signing in, however long that takes: $name', async ({ token, tokens }) => {
    agent.agent_info.token = token
    const late = machines({ place: 1 })
    await vi.advanceTimersByTimeAsync(600_000)
    expect(await Promise.race([late, 'waiting'])).toBe('waiting')
    signIn(tokens.at(-1))
    expect(await late).toMatchObject({ ok: true, value: [{ place: 'Hall' }] })
    expect(sent.map(({ headers }) => headers.Authorization)).toEqual(tokens)
    expect(nav.coverWithSignIn).toHaveBeenCalledOnce()
  })

  it.each(['new', 'token'])(
    'a change goes out again when the user has signed in again before its refusal came: %s',
    async token => {
      const reply = answer
      answer = async init => {
        const refusal = await reply(init)
        if (!known) signIn(token)
        return refusal
      }
      expect(await rename({ place: 1 })).toMatchObject({ ok: true })
      expect(sent).toHaveLength(2)
      expect(agent.agent_info.token).toBe(token)
    },
  )

  it.each<[what: string, send: () => Promise<Answer<void>>]>([
    ['a refund', () => orderRefund({ orders_id: 1, type: 1, orders_refund_money: 5 })],
    ['its refusal', () => refuseRefund({ orders_id: 1, type: 1 })],
    ['a ride that is cancelled', () => carOrderCancel({ type: 9, orders_out: 'DD1' })],
    ['a pick-up code', () => createOfflineCard({ code: 'A', vali_time: '2026-01-01' })],
    ['codes that are made void', () => changeOfflineCard({ id: 'A' })],
    ['goods', () => remoteOutGoods({ code: 'A', channel_name: '01', shopp_arr: null, goods_num: 1 })],
  ])('but not where money or goods move: %s', async (_, send) => {
    const reply = answer
    answer = async init => {
      const refusal = await reply(init)
      signIn()
      return refusal
    }
    expect(await send()).toMatchObject({ lost: 'signed out' })
    expect(sent).toHaveLength(1)
  })

  it('a question is given up when another account begins, and when nobody waits for it any more', async () => {
    const [late, alone] = [machines({ place: 1 }), endable(() => machines({ place: 2 }))]
    await vi.advanceTimersByTimeAsync(0)
    alone.end()
    expect(await alone.answer).toMatchObject({ lost: 'aborted' })
    clearAccountData()
    signIn()
    expect(await late).toMatchObject({ lost: 'aborted' })
    expect(sent).toHaveLength(2)
  })
})

describe('a change', () => {
  const add = post('/machines/add', 'place')

  it('goes out another way, which knows when the server was last heard of', async () => {
    const once: Parameters<typeof phone.sendChange>[] = []
    usePhone({
      sendChange(...change) {
        once.push(change)
        return fetch(...change)
      },
    })
    for (const operation of [machines, rename, add]) {
      await operation({ place: 1 })
      const heardAt = Date.now()
      vi.advanceTimersByTime(5000)
      await add({ place: 2 })
      expect(once.at(-1)).toEqual(['http://server/machines/add', expect.objectContaining({ method: 'POST', heardAt })])
    }
    expect(once.map(([, { again }]) => again)).toEqual([false, true, false, false, false])
  })

  it('has not been sent where the server can’t be reached, nor has what is read for it', async () => {
    usePhone({ sendChange: () => Promise.reject(new DOMException('nothing was sent', 'AbortError')) })
    const readForIt = endable(() => machines({ place: 1 }), { forChange: true })
    for (const answer of [await add({ place: 1 }), await readForIt.answer])
      expect([answer.lost, whyLost(answer)]).toEqual(['aborted', 'own.request.failed'])
    expect(sent).toEqual([])
  })
})

it('gives up after a minute', async () => {
  answer = silence
  const late = machines({ place: 1 })
  await vi.advanceTimersByTimeAsync(59_999)
  expect(await Promise.race([late, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await late).toMatchObject({ ok: false, lost: 'failed' })
})

it('a package may take longer, as long as it keeps arriving', async () => {
  const pauses = [40_000, 40_000, 70_000]
  answer = ({ signal }) =>
    new Response(
      new ReadableStream<Uint8Array>({
        start: stream => signal!.addEventListener('abort', () => stream.error(signal!.reason)),
        pull: stream =>
          new Promise(resolve =>
            setTimeout(() => resolve(signal!.aborted ? undefined : stream.enqueue(new Uint8Array(5))), pauses.shift()),
          ),
      }),
    )
  const heard: number[] = []
  const late = download({ url: '/app.apk', onProgress: received => heard.push(received) }).catch(() => 'given up')
  await vi.advanceTimersByTimeAsync(139_999)
  expect(await Promise.race([late, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await late).toBe('given up')
  expect(heard).toEqual([5, 10])
})

const picture = { url: '/uploads', name: 'image', file: new File(['x'], 'a.png') }
it.each([
  ['a server that refuses this origin has answered', Response.error(), 'own.request.unusable'],
  ['a server that nobody reaches has not', undefined, 'own.request.failed'],
])('%s', async (_, hidden, says) => {
  answer = ({ mode }) => {
    if (hidden && mode === 'no-cors') return hidden
    throw new TypeError('Failed to fetch')
  }
  const elsewhere = { https: 'https://bills.example' }
  for (const ask of [read('/bills', '', list(), elsewhere), post('/bills', '', bare(), elsewhere)]) {
    const got = await ask()
    expect([got.lost, whyLost(got)]).toEqual(['failed', says])
  }
})

/** A connection on which an upload gets on at these moments, and never ends. */
const slowly = (...moments: number[]) =>
  usePhone({
    sendForm: (_, __, { signal, onProgress }) =>
      new Promise((___, reject) => {
        for (const moment of moments) setTimeout(onProgress, moment)
        signal.addEventListener('abort', () => reject(signal.reason as Error))
      }),
  })

it('an upload may take longer, as long as something leaves', async () => {
  slowly(50_000, 100_000)
  const late = upload(picture).catch(() => 'given up')
  await vi.advanceTimersByTimeAsync(159_999)
  expect(await Promise.race([late, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1)
  expect(await late).toBe('given up')
})

it('gives up every pending question, but no change, no upload and none that is spared', async () => {
  answer = silence
  slowly()
  const pending = [machines({ place: 1 }), machines({ place: 2 })]
  const staying = [
    rename({ place: 1 }),
    upload(picture).catch(() => 'failed'),
    endable(() => machines({ place: 3 }), { spared: true }).answer,
  ]
  store.cancelRequest()
  expect(await Promise.all(pending)).toMatchObject([{ lost: 'aborted' }, { lost: 'aborted' }])
  expect(await Promise.race([...staying, 'waiting'])).toBe('waiting')
})

it('one question can be given up alone', async () => {
  answer = silence
  const mine = endable(() => machines({ place: 1 }))
  const saving = endable(() => rename({ place: 1 }))
  const other = machines({ place: 2 })
  mine.end()
  saving.end()
  expect(await mine.answer).toMatchObject({ lost: 'aborted' })
  expect(await Promise.race([saving.answer, other, 'waiting'])).toBe('waiting')
})

it('"nothing there" stands for what the page says, and nothing else does', async () => {
  const states: unknown[] = []
  for (const state of [0, 2, undefined]) {
    answer = () => Response.json({ state })
    const { ok, lost } = await orNone(machines({ place: 1 }), [])
    states.push(ok || lost || 'refused')
  }
  expect(states).toEqual([true, 'refused', 'failed'])
})

it('what a question asks for later is given up with it', async () => {
  const steps = endable(async () => {
    const ask = continued()
    await machines({ place: 1 })
    answer = silence
    return ask(() => machines({ place: 2 }))
  })
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  steps.end()
  expect(await steps.answer).toMatchObject({ lost: 'aborted' })
})

it("asks for the signed-in operator's records unless another one is named", async () => {
  const places = read('/places', 'agent_id')
  await places()
  await places({ agent_id: 0 })
  await places({ agent_id: '' })
  expect(sent.map(one => one.fields.agent_id)).toEqual(['7', '0', ''])
})

const html = () => new Response('<h1>Bad gateway</h1>', { status: 502 })
const brokenLine = () => {
  throw new TypeError('fetch failed')
}
it.each<{ name: string; reply: () => Response; is: object }>([
  { name: 'a refusal', reply: () => Response.json({ state: 0, msg: 'no' }), is: { state: 0, msg: 'no', http: 200 } },
  { name: 'an HTML page', reply: html, is: { lost: 'failed', msg: '', http: 502 } },
  { name: 'nothing', reply: () => new Response(''), is: { lost: 'failed' } },
  { name: 'null', reply: () => Response.json(null), is: { lost: 'failed' } },
  {
    name: "a gateway's own JSON",
    reply: () => Response.json({ message: 'upstream timed out' }, { status: 504 }),
    is: { lost: 'failed', http: 504 },
  },
  {
    name: 'a success of the wrong shape',
    reply: () => Response.json({ state: 1, data: { list: 'x' } }),
    is: { lost: 'failed' },
  },
  { name: 'a broken line', reply: brokenLine, is: { lost: 'failed' } },
])('never takes $name for a success', async ({ reply, is }) => {
  answer = reply
  for (const read of [list(), one()]) {
    const got = await post('/machines', '', read)()
    expect(got).toMatchObject({ ok: false, ...is })
    expect('lost' in got).toBe('lost' in is)
  }
})
