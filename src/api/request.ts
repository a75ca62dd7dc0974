import { baseUrl } from '@/deployment'
import { entries, nav } from '@/navigation/pageStack'
import { entryPage } from '@/navigation/pages'
import { agent, setAgent } from '@/session/agent'
import { store } from '@/session/store'
import { toast } from '@/ui/notice'

const timeOut = 60_000
const tokenFailure = 'token有误或已过期，请重新登录'

/** Sent without the token, and even when there is none. */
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
}

/** A reply as it came. One made up after a token failure has no status. */
export interface HttpResult {
  statusCode?: number
  data: unknown
}

const withValue = (fields: Record<string, unknown>) =>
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

/**
 * Gives up after 60 s; `cancelable` ones also when the app aborts its requests. The body counts as part of the reply, unless
 * its reader says that it goes on.
 */
async function exchange<T>(
  address: string,
  init: RequestInit,
  read: (reply: Response, goesOn: () => void) => Promise<T>,
  cancelable = false,
) {
  const task = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => task.abort(new DOMException('no reply within 60 s', 'TimeoutError')), timeOut)
  }
  wait()
  const forget = cancelable ? store.saveRequest(task) : undefined
  try {
    const reply = await fetch(address, { ...init, signal: task.signal })
    return await read(reply, wait)
  } finally {
    clearTimeout(timer)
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

/**
 * Sends fields to the server with what every request of the signed-in account carries. Completes with any reply, whatever
 * its status; rejects only when none comes.
 */
export async function request({
  url,
  method = 'GET',
  data = {},
  header,
  https = baseUrl,
}: RequestDescription): Promise<HttpResult> {
  const { token } = agent.agent_info
  const open = noAuthUrls.includes(url)
  if (!open && !token) {
    onTokenExpired(token)
    return { data: { state: -1, msg: tokenFailure, data: [] } }
  }

  const fields = { ...data, ...accountFields(url), ...(!notOsUrls.includes(url) && { os: Number(data.os) || 3 }) }
  const headers = {
    ...(header ?? { 'Content-Type': 'application/x-www-form-urlencoded' }),
    ...(!open && { Authorization: token! }),
  }
  const json = header?.['Content-Type'] === 'application/json'
  const query = method === 'GET' ? `?${asForm(fields)}` : ''
  const body = method === 'GET' ? undefined : json ? JSON.stringify(fields) : asForm(fields).toString()
  const result = await exchange(
    https + url + query,
    { method, headers, ...(body !== undefined && { body }) },
    async reply => ({ statusCode: reply.status, data: parsed(await reply.text()) }),
    true,
  )
  if ((result.data as { status?: unknown } | null)?.status === 1003) onTokenExpired(token)
  return result
}

/** Leads back to the sign-in page, unless the user has signed in again since the request went out or is there already. */
function onTokenExpired(failed: string | undefined): void {
  const settled = () => agent.agent_info.token !== failed || entries.at(-1)?.address === entryPage
  if (settled()) return
  toast(tokenFailure)
  setAgent({ ...agent.agent_info, token: '' })
  setTimeout(() => {
    if (!settled()) void nav.redirect(entryPage)
  }, 1500)
}

export interface UploadDescription {
  url: string
  method?: 'POST'
  /** The form field that carries the file. */
  name: string
  file: File
  formData?: Record<string, unknown>
  https?: string
}

/** Sends one file, without token and account fields. The body comes as text. */
export function upload({
  url,
  method = 'POST',
  name,
  file,
  formData = {},
  https = baseUrl,
}: UploadDescription): Promise<HttpResult> {
  const body = new FormData()
  for (const [field, value] of withValue(formData)) body.append(field, String(value))
  body.append(name, file)
  return exchange(https + url, { method, body }, async reply => ({
    statusCode: reply.status,
    data: await reply.text(),
  }))
}

export interface DownloadDescription {
  url: string
  https?: string
  /** Hears how many bytes have arrived, and how many there are (0 while that is unknown). */
  onProgress?: (received: number, total: number) => void
}

/** Fetches one file, without token and fields. The caller checks the status. */
export const download = ({
  url,
  https = baseUrl,
  onProgress,
}: DownloadDescription): Promise<{ statusCode: number; file: Blob }> =>
  exchange(https + url, {}, async (reply, goesOn) => {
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
