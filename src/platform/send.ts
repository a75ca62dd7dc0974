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
  /** Changes nothing, but prepares a change. */
  reads: boolean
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

/** Makes a request that only shows whether the server replies, even with an error. */
async function probe(address: string, path: string, options: RequestInit): Promise<void> {
  const reply = await fetch(new URL(path, address), { cache: 'no-store', ...options })
  await reply.text()
}

/**
 * Resolves once the server has replied: with true if it was to `first`. If that takes long, the server may be slow or the connection
 * dead: also tries all six that a browser may keep. Rejects with an `AbortError` after 12.5 s.
 */
async function reach(
  address: string,
  signal: AbortSignal,
  first: Promise<unknown> = probe(address, smallFile, { mode: 'no-cors', signal }),
): Promise<boolean> {
  const isFirst = first.then(() => true)
  if (await within(2200, isFirst).catch(() => false)) return true
  // Aborting the first six closes dead connections, so the next get new ones. Over HTTP/2, Chromium closes a dead one after 10 s.
  for (const ms of [300, 10_000]) {
    if (signal.aborted) break
    const trying = new AbortController()
    signal.addEventListener('abort', () => trying.abort())
    const others = [1, 2, 3, 4, 5, 6].map(async n => {
      const mode = n % 2 ? 'cors' : 'no-cors' // browsers may hide another host's reply from one of them
      // The addresses differ, since a browser may request the same one only once at a time.
      await probe(address, `${operation}?${n}`, { method: 'POST', mode, signal: trying.signal })
      return false
    })
    const replied = await within(ms, Promise.any([isFirst, ...others])).catch(() => undefined)
    trying.abort()
    if (replied !== undefined) return replied
  }
  throw new DOMException('nothing was sent', 'AbortError')
}

export const sendForm: FormSender = async (address, form, { signal, onProgress }) => {
  await reach(address, signal)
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
  const { body = '', signal, heardAt, again, reads } = change
  if (reads) {
    const first = fetch(address, change) // its own reply shows that the server can be reached
    if (await reach(address, signal, first)) return first
    // Without 'no-store', the browser may wait for the first one.
    return Promise.any([first, fetch(address, { ...change, cache: 'no-store' })])
  }
  if (!navigator.onLine || Date.now() - heardAt > rest) await reach(address, signal)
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
