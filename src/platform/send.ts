// Sends what changes something. When a connection breaks after the server has acted and before it has answered, browsers send the
// request again by themselves, once for each connection that lies idle. They can't where a part of it is gone by then: its last
// letter lies in a file, which is removed as soon as it has been read.

/** Sends a form with a file in it; `onProgress` hears, each time that something has left or come, how much has left: from 0 to 1. */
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
  /** When the server last replied to anything; by `Date`, which goes on while the phone sleeps. */
  heardAt: number
}
/** What callers read of a reply; a `Response` can't be made with every status that a server may give. */
type Reply = Pick<Response, 'status' | 'text'>
/** Sends as `fetch` does. Rejects with an `AbortError` where the phone is offline, so that nothing was sent. */
export type ChangeSender = (address: string, change: Change) => Promise<Reply>

/** Nobody waits longer for what only helps. */
const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>(resolve => setTimeout(resolve, ms))])

/** The browser's newer requests don't tell what has left. */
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
    request.overrideMimeType('text/plain; charset=utf-8') // as `fetch` reads replies, whatever the server calls them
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

/** After so many ms without a reply a balancer or a phone network may have dropped connections silently. */
const rest = 4000
/** A small file of the platform's. */
const smallFile = '/apk/agent/release_v1/version.json'

/** Reads it with each of these queries, until one has come or failed: whether it came. Undefined where all stay silent for so many ms. */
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
  asking.abort() // closes the connections of the others
  return came
}

/**
 * Uses up connections that were dropped silently, on which a change would hear nothing: first the one that the browser takes next,
 * and where nothing comes, as many as it may keep. What comes of that keeps nothing back, unless the phone is offline.
 */
async function useUpDropped(address: string): Promise<void> {
  const came = await readAny(address, [''], 2500)
  if (came === false && !navigator.onLine) throw new DOMException('nothing was sent', 'AbortError')
  if (came !== undefined) return
  const apart = readAny(address, ['?0'], 3000, 'omit')
  // Each at an address of its own: a browser may let the same one wait for itself.
  const others = await readAny(address, ['?1', '?2', '?3', '?4', '?5', '?6'], 3000)
  // Over HTTP/2 all of these share the dropped connection, which browsers give up after 10 s. What goes without cookies has another
  // one: where that has brought a reply, it is worth the wait.
  if (others === undefined && (await apart)) await readAny(address, [''], 9000)
}

/** A file of the app's own with this text; undefined where there is none, as over plain http or on a full phone. */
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

/** Sends what must not be done twice. */
export const sendOnce: ChangeSender = async (address, change) => {
  const { body = '', heardAt } = change
  const making = asFile(body.slice(-1))
  try {
    const last = await within(1000, making)
    if (!navigator.onLine || Date.now() - heardAt > rest) await useUpDropped(address)
    return await post(address, change, last ? new Blob([body.slice(0, -1), last.file]) : body, sent => {
      if (sent === 1) last?.remove()
    })
  } finally {
    void making.then(part => part?.remove())
  }
}
