import { watch } from 'vue'
import { baseUrl } from '@/deployment'
import { t } from '@/language'
import { entries, nav } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/firstPages'
import { phone } from '@/platform/phone'
import { accountKey, agent, type SessionRecord } from '@/session/agent'
import { expireSession } from '@/session/endSession'
import { store, type RequestTask } from '@/session/store'
import { toast } from '@/ui/notice'

const timeOut = 60_000

/** Sent without the token, so even before the user has signed in. */
const noAuthUrls = [
  '/nomall/wx/agent_login',
  '/nomall/account/rela',
  '/apk/agent/debug/version.json',
  '/apk/agent/release/version.json',
  '/apk/agent/release_v1/version.json',
]
/** Sent without the session's account fields. */
const notReqUrls = [
  '/nomall/wx/agent_login',
  '/nomall/wx/get_agent_openid',
  '/nomall/account/account_role',
  '/nomall/account/account_delete',
  '/nomall/account/account_update',
]
/** Sent without the client kind. */
const notOsUrls = ['/nomall/Coupon/index', '/nomall/Active/index', '/nomall/agent/agent_add']

export type Method = 'GET' | 'POST'

export interface RequestDescription {
  /** The path on the server. */
  url: string
  method?: Method
  data?: Record<string, unknown>
  /** Takes the place of the form header. */
  header?: Record<string, string>
  /** An origin in place of the deployment's server. */
  https?: string
  /** It changes nothing on the server, so it may be aborted. */
  reads?: boolean
  /** It is idempotent, so it may be resent if the session has expired or the connection breaks. */
  again?: boolean
}

/** A reply as it came. It has no status if nothing was sent because the session has expired. */
export interface HttpResult {
  statusCode?: number
  data: unknown
}

export const withValue = (fields: Record<string, unknown>) =>
  Object.entries(fields).filter(([, value]) => value !== undefined && value !== null)
const asForm = (fields: Record<string, unknown>) =>
  new URLSearchParams(withValue(fields).map(([name, value]) => [name, String(value)]))

function accountFields(url: string) {
  if (notReqUrls.includes(url)) return {}
  const { identity, account_id, account_level } = agent.agent_info
  // A clerk reads the operator's restocking orders.
  if (identity === 2 && url === '/nomall/replenishorders/index') return { account_id: 0, account_level: 1 }
  return { account_id, account_level }
}

/** The reads of one `endable` call. */
interface Questions {
  tasks: Set<RequestTask>
  spared: boolean
  forChange: boolean
  isOver?: boolean
}
/** The call that is running now. */
let collecting: Questions | undefined

/**
 * Lets the caller abort what `ask` reads; the answer is then "aborted". Changes are never aborted. `spared`: also ignores
 * `store.cancelRequest`. `forChange`: a change is based on it, so it is sent like one, and fails as soon if there is no connection.
 */
export function endable<T>(
  ask: () => Promise<T>,
  { spared = false, forChange = false } = {},
): { answer: Promise<T>; end: () => void } {
  const mine: Questions = { tasks: new Set(), spared, forChange }
  const answer = collect(mine, ask)
  return {
    answer,
    end() {
      mine.isOver = true
      mine.tasks.forEach(task => task.abort())
    },
  }
}
function collect<T>(questions: Questions | undefined, ask: () => T): T {
  const around = collecting
  collecting = questions
  try {
    return ask()
  } finally {
    collecting = around
  }
}
/** For reads in several steps: what is sent later through the result is aborted together with what is sent now. */
export function continued(): <T>(ask: () => T) => T {
  const questions = collecting
  return ask => collect(questions, ask)
}

/** Registers a read so that it can be aborted. Call the result once it has been answered. */
function remember(task: RequestTask): () => void {
  const questions = collecting
  questions?.tasks.add(task)
  if (questions?.isOver) task.abort()
  const forget = questions?.spared ? undefined : store.saveRequest(task)
  return () => {
    questions?.tasks.delete(task)
    forget?.()
  }
}

/**
 * Aborts a request after 60 s without a reply. `send` restarts the time by `goesOn` and stops it by `rests`. What only `reads` can
 * also be aborted by others.
 */
export async function exchange<T>(
  send: (signal: AbortSignal, goesOn: () => void, rests: () => void) => Promise<T>,
  reads = false,
): Promise<T> {
  const task = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const rest = () => clearTimeout(timer)
  const wait = () => {
    rest()
    timer = setTimeout(() => task.abort(new DOMException('no reply within 60 s', 'TimeoutError')), timeOut)
  }
  wait()
  const forget = reads ? remember(task) : undefined
  try {
    return await send(task.signal, wait, rest)
  } finally {
    rest()
    forget?.()
  }
}

/** The value of a JSON text; any other text as it is. */
export const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Waits until the same account has signed in again. If another one does, all reads are aborted. */
async function signedInAgain(ended: SessionRecord, signal: AbortSignal): Promise<void> {
  let end = () => {}
  await new Promise<void>((resolve, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason as Error))
    end = watch(
      () => agent.agent_info,
      session => session !== ended && session.token && resolve(),
      { immediate: true },
    )
  }).finally(() => end())
}

/**
 * Browsers hide the replies of a server that doesn't allow the app's origin. If a request has failed but the server replies, it
 * counts as a reply of status 0.
 */
async function hidden(server: string, signal: AbortSignal, fault: unknown): Promise<Response> {
  if (server === location.origin || fault instanceof DOMException) throw fault
  return fetch(server, { mode: 'no-cors', signal }).catch(() => {
    throw fault
  })
}

/** When a server last replied. Browsers reuse the connection that was used last. */
let heardAt = -Infinity

/**
 * Sends fields to the server, with the token and the account's fields. Rejects only if no reply comes; any status is a reply.
 *
 * If the session has expired, a read waits until the user has signed in again. A change is resent only if it is idempotent and he
 * has signed in before the refusal came; otherwise he has been told that nothing was sent.
 */
export async function request({
  url,
  method = 'GET',
  data = {},
  header,
  https = baseUrl,
  reads = false,
  again = reads,
}: RequestDescription): Promise<HttpResult> {
  const open = noAuthUrls.includes(url)
  const account = accountKey()
  const fields = { ...data, ...accountFields(url), ...(!notOsUrls.includes(url) && { os: Number(data.os) || 3 }) }
  const json = header?.['Content-Type'] === 'application/json'
  const query = method === 'GET' ? `?${asForm(fields)}` : ''
  const body = method === 'GET' ? undefined : json ? JSON.stringify(fields) : asForm(fields).toString()
  // The only `open` change is signing in, which is idempotent.
  const send = open || (reads && !collecting?.forChange) ? fetch : phone.sendChange
  return exchange(async (signal, goesOn, rests) => {
    for (;;) {
      const session = agent.agent_info // a new one may have the same token
      const { token } = session
      let result: HttpResult = { data: { state: -1, msg: t('own.request.signedOut'), data: [] } }
      if (open || token) {
        const headers = {
          ...(header ?? { 'Content-Type': 'application/x-www-form-urlencoded' }),
          ...(!open && { Authorization: token! }),
        }
        const sent = send(https + url + query, {
          method,
          headers,
          signal,
          heardAt,
          again,
          ...(body !== undefined && { body }),
        })
        const reply = await sent.catch((fault: unknown) => hidden(https, signal, fault))
        result = { statusCode: reply.status, data: parsed(await reply.text()) }
        heardAt = Date.now()
        if (Number((result.data as { status?: unknown } | null)?.status) !== 1003) return result
      }
      onTokenExpired(session)
      const now = agent.agent_info
      if (reads) {
        rests()
        await signedInAgain(session, signal)
        goesOn()
      } else if (!again || !now.token || now === session || accountKey() !== account) return result
    }
  }, reads)
}

/** Opens the sign-in page over the others, unless the user is there already or has signed in since the request was sent. */
function onTokenExpired(ended: SessionRecord): void {
  const isAtEntry = () => entries.at(-1)?.address === entryPage
  if (agent.agent_info !== ended || isAtEntry()) return
  expireSession()
  toast(t('own.request.signedOut'))
  setTimeout(() => {
    if (!agent.agent_info.token && !isAtEntry()) void nav.coverWithSignIn()
  }, 1500)
}

export interface DownloadDescription {
  url: string
  https?: string
  /** Receives how many bytes have arrived, and the total (0 if unknown). */
  onProgress?: (received: number, total: number) => void
}

/** Downloads a file, without token and fields. The caller checks the status. */
export const download = ({
  url,
  https = baseUrl,
  onProgress,
}: DownloadDescription): Promise<{ statusCode: number; file: Blob }> =>
  exchange(async (signal, goesOn) => {
    const reply = await fetch(https + url, { signal })
    const type = reply.headers.get('Content-Type') ?? ''
    if (!onProgress || !reply.ok || !reply.body) return { statusCode: reply.status, file: await reply.blob() }
    const total = Number(reply.headers.get('Content-Length')) || 0
    const chunks: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    for (const reader = reply.body.getReader(); ;) {
      const { done, value } = await reader.read()
      if (done) return { statusCode: reply.status, file: new Blob(chunks, { type }) }
      goesOn() // an app package takes minutes on a weak connection
      chunks.push(value)
      onProgress((received += value.byteLength), total)
    }
  })
