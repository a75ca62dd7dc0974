// Sends changes once the server is known to be reachable. If it isn't, the user reads that nothing was sent.
//
// When a connection breaks before the reply, browsers resend the request, though the server may have acted on it. To prevent that,
// the last character of the body comes from a temporary file. The file is deleted once it has been sent, and then the browser can't
// send the body again.

interface ChangeRequest {
  method: string
  headers: Record<string, string>
  body?: string
  signal: AbortSignal
  /** When the server last replied. By `Date`, since other clocks stop while the phone sleeps. */
  heardAt: number
  /** Idempotent, so the browser may resend it. */
  again: boolean
}
/** The part of a `Response` that callers read. `post` can't return a whole one: `new Response` throws for some statuses. */
type Reply = Pick<Response, 'status' | 'text'>
/** Like `fetch`, but rejects with an `AbortError` if nothing was sent, since the server can't be reached. */
export type ChangeSender = (address: string, change: ChangeRequest) => Promise<Reply>
/** The same for a form with a file. `onProgress` receives how much has been sent, from 0 to 1. */
export type FormSender = (
  address: string,
  form: FormData,
  watch: { signal: AbortSignal; onProgress: (sent: number) => void },
) => Promise<Reply>

/** The result of `work`, or undefined if it takes longer than `ms`. */
const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>(resolve => setTimeout(resolve, ms))])

/** Like `fetch`, but reports the progress of the upload. */
const post = (
  address: string,
  { method = 'POST', headers = {}, signal }: Partial<ChangeRequest> & Pick<ChangeRequest, 'signal'>,
  body: XMLHttpRequestBodyInit,
  onProgress: (sent: number) => void,
) =>
  new Promise<Reply>((resolve, reject) => {
    if (signal.aborted) throw signal.reason as Error
    const request = new XMLHttpRequest()
    request.open(method, address)
    request.overrideMimeType('text/plain; charset=utf-8') // as `fetch` decodes replies
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.addEventListener('progress', ({ loaded, total }) => onProgress(total && loaded / total))
    request.addEventListener('progress', () => onProgress(1))
    request.addEventListener('load', () =>
      resolve({ status: request.status, text: () => Promise.resolve(request.responseText) }),
    )
    request.addEventListener('error', () => reject(new TypeError('connection lost')))
    signal.addEventListener('abort', () => {
      request.abort()
      reject(signal.reason as Error)
    })
    request.send(body)
  })

/** A small file that most servers have. Others reply with an error, which also shows that they can be reached. */
const smallFile = '/apk/agent/release_v1/version.json'
/** Every server has this operation, and refuses it at once without a token. */
const operation = '/nomall/wx/get_machine'

/** Whether the server replies on any of these paths, even with an error. */
async function anyReplies(address: string, method: string, paths: string[], ms: number) {
  const asking = new AbortController()
  const options = { method, cache: 'no-store', mode: 'no-cors', signal: asking.signal } as const
  const replies = paths.map(async path => (await fetch(new URL(path, address), options)).text())
  const first = Promise.any(replies).catch(() => undefined)
  const reply = await within(ms, first)
  asking.abort() // closes the other connections
  return reply !== undefined
}

/**
 * Rejects with an `AbortError` if the server doesn't reply within 12.5 s. Also closes dead connections, on which a change would get
 * no reply. Tries the connection that the browser would use next. If no reply arrives, tries all six that a browser may keep.
 */
async function reach(address: string): Promise<void> {
  if (await anyReplies(address, 'GET', [smallFile], 2500)) return
  // The addresses differ, since a browser may request the same one only once at a time.
  const others = [1, 2, 3, 4, 5, 6].map(n => `${operation}?${n}`)
  // Over HTTP/2, Chromium gives up a dead connection after 10 s.
  if (!(await anyReplies(address, 'POST', others, 10_000))) throw new DOMException('nothing was sent', 'AbortError')
}

export const sendForm: FormSender = async (address, form, { signal, onProgress }) => {
  await reach(address)
  return post(address, { signal }, form, onProgress)
}

/** Writes a text to a temporary file. Undefined if that is impossible, as over plain http or on a full phone. */
async function asFile(text: string) {
  const name = String(Math.random())
  let remove = () => {}
  try {
    const folder = await navigator.storage.getDirectory()
    const handle = await folder.getFileHandle(name, { create: true })
    remove = () => void folder.removeEntry(name).catch(() => undefined) // it may be gone already
    const writer = await handle.createWritable()
    await writer.write(text)
    await writer.close()
    return { file: await handle.getFile(), remove }
  } catch {
    remove()
    return undefined
  }
}

/** After so many ms without a reply, a load balancer or a phone network may have dropped idle connections silently. */
const rest = 4000

export const sendChange: ChangeSender = async (address, change) => {
  const { body = '', heardAt, again } = change
  if (!navigator.onLine || Date.now() - heardAt > rest) await reach(address)
  if (again) return fetch(address, change)
  const making = asFile(body.slice(-1))
  try {
    const last = await within(1000, making)
    return await post(address, change, last ? new Blob([body.slice(0, -1), last.file]) : body, sent => {
      if (sent === 1) last?.remove()
    })
  } finally {
    void making.then(part => part?.remove())
  }
}
