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

/** Sent without the token, so they also work before sign-in. */
const noAuthUrls = [
  '/nomall/wx/agent_login',
  '/nomall/account/rela',
  '/apk/agent/debug/version.json',
  '/apk/agent/release/version.json',
  '/apk/agent/release_v1/version.json',
]
/** Sent without the session's `account_id` and `account_level`. */
const notReqUrls = [
  '/nomall/wx/agent_login',
  '/nomall/wx/get_agent_openid',
  '/nomall/account/account_role',
  '/nomall/account/account_delete',
  '/nomall/account/account_update',
]
/** Sent without `os`, the kind of client: 1 Android app, 2 mini-program, 3 PC (the default). */
const notOsUrls = ['/nomall/Coupon/index', '/nomall/Active/index', '/nomall/agent/agent_add']

export type Method = 'GET' | 'POST'

export interface RequestDescription {
  /** The path on the server. */
  url: string
  method?: Method
  data?: Record<string, unknown>
  /** Default: the content type of a form. */
  header?: Record<string, string>
  /** The server's origin. Default: the deployment's. */
  https?: string
  /** Changes nothing on the server, so it may be aborted and resent. */
  reads?: boolean
  /** Idempotent, so it may be resent. */
  again?: boolean
}

/** A reply as it came. Without a status, nothing was sent, since the session had expired. */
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
  // A clerk (`identity` 2) reads the restocking orders of the operator's main account.
  if (identity === 2 && url === '/nomall/replenishorders/index') return { account_id: 0, account_level: 1 }
  return { account_id, account_level }
}

/** The reads of one `abortable` call. */
interface ReadGroup {
  tasks: Set<RequestTask>
  spared: boolean
  forChange: boolean
  isAborted?: boolean
}
/** The group that a read joins when it is sent. */
let currentGroup: ReadGroup | undefined

/**
 * Runs `ask`. `end` aborts its reads, but never a change.
 *
 * `spared`: `store.cancelRequest` doesn't abort the reads. `forChange`: the reads prepare a change. Like a change, they fail after
 * 12.5 s if the server can't be reached.
 */
export function abortable<T>(
  ask: () => Promise<T>,
  { spared = false, forChange = false } = {},
): { answer: Promise<T>; end: () => void } {
  const group: ReadGroup = { tasks: new Set(), spared, forChange }
  const answer = runIn(group, ask)
  return {
    answer,
    end() {
      group.isAborted = true
      group.tasks.forEach(task => task.abort())
    },
  }
}
function runIn<T>(group: ReadGroup | undefined, ask: () => T): T {
  const outerGroup = currentGroup
  currentGroup = group
  try {
    return ask()
  } finally {
    currentGroup = outerGroup
  }
}
/**
 * Lets `abortable` also abort reads after an `await`. Call this before the first `await`, and send the later reads through the
 * function that it returns.
 */
export function inSameGroup(): <T>(ask: () => T) => T {
  const group = currentGroup
  return ask => runIn(group, ask)
}

/** Makes a read abortable. Returns a function to call once the read has ended. */
function register(task: RequestTask): () => void {
  const group = currentGroup
  group?.tasks.add(task)
  if (group?.isAborted) task.abort()
  const forget = group?.spared ? undefined : store.saveRequest(task)
  return () => {
    group?.tasks.delete(task)
    forget?.()
  }
}

/**
 * Runs `send` with a timeout of 60 s, which `send` may restart or stop. If `reads` is true, `abortable` and `store.cancelRequest`
 * can also abort it.
 */
export async function exchange<T>(
  send: (signal: AbortSignal, restartTimeout: () => void, stopTimeout: () => void) => Promise<T>,
  reads = false,
): Promise<T> {
  const task = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const stopTimeout = () => clearTimeout(timer)
  const restartTimeout = () => {
    stopTimeout()
    timer = setTimeout(() => task.abort(new DOMException('no reply within 60 s', 'TimeoutError')), timeOut)
  }
  restartTimeout()
  const forget = reads ? register(task) : undefined
  try {
    return await send(task.signal, restartTimeout, stopTimeout)
  } finally {
    stopTimeout()
    forget?.()
    task.abort() // `phone.sendChange` may still be trying other connections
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

/** Waits until the user has signed in again. If another account signs in, `clearAccountData` aborts the read. */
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
 * Checks why a request has failed. If the server can be reached, the browser has hidden the reply from the app (CORS): returns a
 * reply of status 0.
 */
async function hiddenReply(server: string, signal: AbortSignal, fault: unknown): Promise<Response> {
  if (server === location.origin || fault instanceof DOMException) throw fault
  return fetch(server, { mode: 'no-cors', signal }).catch(() => {
    throw fault
  })
}

/** When a server last replied. `phone.sendChange` decides by this whether to check the connection first. */
let heardAt = -Infinity

/**
 * Sends fields to the server, with the token and the account's fields. Resolves with any HTTP status. Rejects if there is no reply.
 *
 * If the session has expired, a read waits until the user has signed in again. A change is resent only if it is idempotent, and if
 * the same account has already signed in again.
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
  const withoutToken = noAuthUrls.includes(url)
  const account = accountKey()
  const fields = { ...data, ...accountFields(url), ...(!notOsUrls.includes(url) && { os: Number(data.os) || 3 }) }
  const json = header?.['Content-Type'] === 'application/json'
  const query = method === 'GET' ? `?${asForm(fields)}` : ''
  const body = method === 'GET' ? undefined : json ? JSON.stringify(fields) : asForm(fields).toString()
  // Signing in is the only change `withoutToken`. It is idempotent, so `fetch` may resend it.
  const send = withoutToken || (reads && !currentGroup?.forChange) ? fetch : phone.sendChange
  return exchange(async (signal, restartTimeout, stopTimeout) => {
    for (;;) {
      const session = agent.agent_info // compared as an object below: a new session may have the same token
      const { token } = session
      let result: HttpResult = { data: { state: -1, msg: t('own.request.signedOut'), data: [] } }
      if (withoutToken || token) {
        const headers = {
          ...(header ?? { 'Content-Type': 'application/x-www-form-urlencoded' }),
          ...(!withoutToken && { Authorization: token! }),
        }
        const sent = send(https + url + query, {
          method,
          headers,
          signal,
          heardAt,
          again,
          reads,
          ...(body !== undefined && { body }),
        })
        const reply = await sent.catch((fault: unknown) => hiddenReply(https, signal, fault))
        result = { statusCode: reply.status, data: parsed(await reply.text()) }
        heardAt = Date.now()
        // 1003: the token is invalid or has expired.
        if (Number((result.data as { status?: unknown } | null)?.status) !== 1003) return result
      }
      onTokenExpired(session)
      const now = agent.agent_info
      if (reads) {
        stopTimeout()
        await signedInAgain(session, signal)
        restartTimeout()
      } else if (!again || !now.token || now === session || accountKey() !== account) return result
    }
  }, reads)
}

/** Covers the open pages with the sign-in page, unless the user is there already or has signed in again. */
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
  exchange(async (signal, restartTimeout) => {
    const reply = await fetch(https + url, { signal })
    const type = reply.headers.get('Content-Type') ?? ''
    if (!onProgress || !reply.ok || !reply.body) return { statusCode: reply.status, file: await reply.blob() }
    const total = Number(reply.headers.get('Content-Length')) || 0
    const chunks: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    for (const reader = reply.body.getReader(); ;) {
      const { done, value } = await reader.read()
      if (done) return { statusCode: reply.status, file: new Blob(chunks, { type }) }
      restartTimeout() // an app package takes minutes on a weak connection
      chunks.push(value)
      onProgress((received += value.byteLength), total)
    }
  })
