// Sends changes that must not be repeated. When a connection breaks before the reply, browsers resend a request by themselves,
// though the server may have acted on it. They can't if a part of the body is gone: its last character is in a temporary file,
// which is deleted as soon as it has been sent.

/** Sends a form with a file. `onProgress` receives how much has been sent, from 0 to 1. */
export type FormSender = (
  address: string,
  form: FormData,
  watch: { signal: AbortSignal; onProgress: (sent: number) => void },
) => Promise<{ statusCode: number; text: string }>

interface Change {
  method: string
  headers: Record<string, string>
  body?: string
  signal: AbortSignal
  /** When the server last replied to anything, by `Date`, which goes on while the phone sleeps. */
  heardAt: number
}
/** What callers read of a reply. A `Response` can't be created with every status that servers send. */
type Reply = Pick<Response, 'status' | 'text'>
/** Works like `fetch`. Rejects with an `AbortError` if the phone is offline and nothing was sent. */
export type ChangeSender = (address: string, change: Change) => Promise<Reply>

/** Undefined if it takes longer; for optional steps. */
const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>(resolve => setTimeout(resolve, ms))])

/** `fetch` doesn't report the progress of an upload. */
const post = (
  address: string,
  { method = 'POST', headers = {}, signal }: Partial<Change> & Pick<Change, 'signal'>,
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

export const sendForm: FormSender = async (address, form, { signal, onProgress }) => {
  const reply = await post(address, { signal }, form, onProgress)
  return { statusCode: reply.status, text: await reply.text() }
}

/** After so many ms without a reply, a load balancer or a phone network may have dropped idle connections silently. */
const rest = 4000
/** A small file of the platform. */
const smallFile = '/apk/agent/release_v1/version.json'

/** Requests the file with each of these queries. Resolves with whether the first to end has succeeded; undefined on timeout. */
async function readAny(
  address: string,
  queries: string[],
  ms: number,
  credentials: RequestCredentials = 'same-origin',
) {
  const asking = new AbortController()
  const options = { cache: 'no-store', redirect: 'manual', credentials, signal: asking.signal } as const
  const read = async (query: string) => (await fetch(new URL(smallFile + query, address), options)).text()
  const first = Promise.race(queries.map(read)).then(
    () => true,
    () => false,
  )
  const came = await within(ms, first)
  asking.abort() // closes the other connections
  return came
}

/**
 * Flushes dead connections, on which a change would get no reply: first the one that the browser takes next and, if that is
 * silent, as many as it may keep. The change is sent whatever comes of this, unless the phone is offline.
 */
async function flushDeadConnections(address: string): Promise<void> {
  const came = await readAny(address, [''], 2500)
  if (came === false && !navigator.onLine) throw new DOMException('nothing was sent', 'AbortError')
  if (came !== undefined) return
  const apart = readAny(address, ['?0'], 3000, 'omit')
  // Different addresses: a browser may send requests for the same one in sequence.
  const others = await readAny(address, ['?1', '?2', '?3', '?4', '?5', '?6'], 3000)
  // Over HTTP/2 all of these share the dead connection, which browsers give up after 10 s. A request without cookies uses another
  // one: if that gets a reply, it is worth the wait.
  if (others === undefined && (await apart)) await readAny(address, [''], 9000)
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

/** Sends a request that must not be repeated. */
export const sendOnce: ChangeSender = async (address, change) => {
  const { body = '', heardAt } = change
  const making = asFile(body.slice(-1))
  try {
    const last = await within(1000, making)
    if (!navigator.onLine || Date.now() - heardAt > rest) await flushDeadConnections(address)
    return await post(address, change, last ? new Blob([body.slice(0, -1), last.file]) : body, sent => {
      if (sent === 1) last?.remove()
    })
  } finally {
    void making.then(part => part?.remove())
  }
}
