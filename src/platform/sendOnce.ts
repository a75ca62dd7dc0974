// When a connection breaks after the server has acted and before it has answered, browsers send the request again by themselves,
// once for each connection that lies idle. They can't where a part of it is gone by then: its last letter lies in a file, which is
// removed as soon as it has been read.

interface Change {
  method: string
  headers: Record<string, string>
  body?: string
  signal: AbortSignal
}
/** Sends as `fetch` does. `isRepeated`: the browser is known to have sent it again all the same. */
export type ChangeSender = (address: string, change: Change) => Promise<Response & { isRepeated?: true }>

/** Nobody waits longer for what only helps. */
const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>(resolve => setTimeout(resolve, ms))])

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

/** `onLeft` hears, at the latest a tenth of a second later, that all of it has left: the browser's newer requests don't tell. */
const post = (address: string, { method, headers, signal }: Change, body: Blob | string, onLeft: () => void) =>
  new Promise<Response>((resolve, reject) => {
    if (signal.aborted) throw signal.reason as Error
    const request = new XMLHttpRequest()
    request.open(method, address)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.addEventListener('progress', ({ loaded, total }) => loaded === total && onLeft())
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

/** Sends what must not be done twice. */
export const sendOnce: ChangeSender = async (address, change) => {
  const { body = '' } = change
  const mark = `#${Math.random()}` // tells it from others to the same address; no server sees it
  const making = asFile(body.slice(-1), mark)
  const last = await within(1000, making)
  const { began, forget } = lastTry(mark)
  let leftAt = Infinity
  try {
    const reply = await post(address + mark, change, last ? new Blob([body.slice(0, -1), last.file]) : body, () => {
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
