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
  /**
   * When the connection that it will take has last brought a reply, as far as that is known; by `Date`, which goes on while the
   * phone sleeps.
   */
  heardAt?: number | undefined
}
/**
 * Sends as `fetch` does. `isRepeated`: the browser is known to have sent it again all the same. Rejects with an `AbortError` where
 * the server can't be reached, so that nothing was sent.
 */
export type ChangeSender = (address: string, change: Change) => Promise<Response & { isRepeated?: true }>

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
  new Promise<Response>((resolve, reject) => {
    if (signal.aborted) throw signal.reason as Error
    const request = new XMLHttpRequest()
    request.open(method, address)
    request.overrideMimeType('text/plain; charset=utf-8') // as `fetch` reads replies, whatever the server calls them
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.addEventListener('progress', ({ loaded, total }) => onProgress(total && loaded / total))
    request.addEventListener('progress', () => onProgress(1))
    request.addEventListener('load', () =>
      resolve(new Response(request.responseText || null, { status: request.status })),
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

/** After so many ms without a reply a balancer or a phone network may have dropped a connection silently. */
const rest = 4000
/** A small file of the platform's. That it isn't there is an answer, too. */
const smallFile = '/apk/agent/release/version.json'

/**
 * Whether the server answers a question that may be repeated. One that stays silent is followed by as many as connections may lie
 * idle, each of them dropped. That of the first to be answered is the next one that the browser uses; the others are closed.
 */
async function answers(address: string): Promise<boolean> {
  const asked: AbortController[] = []
  const ask = async () => {
    const asking = new AbortController()
    asked.push(asking)
    const file = new URL(smallFile, address)
    const options = { cache: 'no-store', signal: asking.signal } as const
    const reply = await fetch(file, { ...options, mode: 'no-cors' }).catch(() => fetch(file, options)) // a server may forbid either
    await reply.text()
    return asking
  }
  const first = ask()
  let answered = await within(2000, first).catch(() => undefined)
  if (!answered) {
    setTimeout(() => asked[0]!.abort(), 2000) // a slow reply may still come, but browsers open only six connections to a server
    const any = Promise.any([first, ...Array.from({ length: 6 }, ask)])
    answered = await within(13_000, any).catch(() => undefined)
  }
  for (const asking of asked) if (asking !== answered) asking.abort()
  return Boolean(answered)
}

/** A file of the app's own with this text; undefined where there is none, as over plain http or on a full phone. */
async function asFile(text: string, name: string) {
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

/** When the last try of a request with this mark began, as the browser tells a moment after the reply. */
function lastTry(mark: string): { began: Promise<number>; forget: () => void } {
  let observer!: PerformanceObserver
  const began = new Promise<number>(resolve => {
    observer = new PerformanceObserver(list => {
      const entry = list.getEntries().find(({ name }) => name.endsWith(mark))
      if (entry) resolve((entry as PerformanceResourceTiming).requestStart)
    })
    observer.observe({ type: 'resource' })
  })
  return { began, forget: () => observer.disconnect() }
}

/** Sends what must not be done twice. */
export const sendOnce: ChangeSender = async (address, change) => {
  const { body = '', heardAt = -Infinity } = change
  const mark = `#${Math.random()}` // tells it from others to the same address; no server sees it
  const making = asFile(body.slice(-1), mark)
  const { began, forget } = lastTry(mark)
  let leftAt = Infinity
  try {
    const last = await within(1000, making)
    const isFresh = navigator.onLine && Date.now() - heardAt < rest
    if (!isFresh && !(await answers(address))) throw new DOMException('nothing was sent', 'AbortError')
    const reply = await post(address + mark, change, last ? new Blob([body.slice(0, -1), last.file]) : body, sent => {
      if (sent < 1) return
      leftAt = Math.min(leftAt, performance.now())
      last?.remove()
    })
    const isRepeated = Number(await within(300, began)) > leftAt
    return isRepeated ? Object.assign(reply, { isRepeated }) : reply
  } finally {
    forget()
    void making.then(part => part?.remove())
  }
}
