// Keeps a whole build on the phone, so that the app opens at once and without a network. Each build brings a worker, which
// fills a store of its own before it says that the next start is this build. Whichever worker is at work serves them all: older
// windows go on with their files, and no worker has to take over while a page is being opened.

/**
 * `build` names this one, `start`: the files that every start loads, `files`: all others but the texts of each language
 * (`texts`) and what few people ever need. The build fills them in.
 */
const { build, start, files, texts } = __FILES__

const home = registration.scope
const own = `${home} ${build}`
/** Holds one thing: the page that starts the newest build that lies whole on the phone. */
const newest = `${home} newest`
const language = new URL(location.href).searchParams.get('lang')

addEventListener('install', event => event.waitUntil(fill()))
addEventListener('activate', event => event.waitUntil(clients.claim()))
addEventListener('fetch', event => {
  const { method, mode, url } = event.request
  const address = url.replace(/[?#].*/s, '')
  if (method !== 'GET') return
  if (address.startsWith(`${home}assets/`)) event.respondWith(file(event))
  else if (mode === 'navigate' && (address === home || address === `${home}index.html`)) event.respondWith(page(event))
})

/** Some servers answer with an error's page, or with the start page, for a file that is gone. */
const isFile = reply => reply.ok && !reply.headers.get('Content-Type')?.includes('html')

/**
 * Fetches what is still missing, one file after another: the user has the line first. Fails while the server doesn't have the
 * whole build; the next look goes on from there.
 */
async function fill() {
  const page = await fetch(home, { cache: 'no-store' })
  const text = await page.text()
  if (!page.ok || !start.every(file => text.includes(file))) throw new Error('The server has another build.')
  const [store, starts] = await Promise.all([caches.open(own), caches.open(newest)])
  try {
    for (const name of [...start, texts[language] ?? texts.en, ...files]) {
      if (await store.match(name)) continue
      const reply = (await caches.match(name)) ?? (await fetch(name))
      if (!isFile(reply)) throw new Error(`The server does not have ${name} yet.`)
      await store.put(name, reply)
    }
    // Browsers refuse to open a reply that says it was redirected, as from "/" to "/index.html".
    await starts.put(home, new Response(text, { headers: page.headers }))
  } catch (error) {
    if (error.name !== 'QuotaExceededError') throw error
    await starts.delete(home) // a full phone starts from the network, or it would stay with the older build
  }
}

async function page(event) {
  event.waitUntil(dropOlderBuilds(event).catch(() => undefined))
  const kept = await caches.match(home)
  return kept ?? fetch(event.request)
}

/** At a start with no other window open nobody needs them any more. A build that found no room may find some now. */
async function dropOlderBuilds({ clientId, resultingClientId }) {
  const windows = await clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (windows.some(({ id }) => id !== clientId && id !== resultingClientId)) return
  const builds = (await caches.keys()).filter(name => name.startsWith(`${home} `) && name !== newest)
  const older = builds.slice(0, builds.indexOf(own))
  await Promise.all(older.map(name => caches.delete(name)))
  if (!(await caches.match(home))) await fill()
}

/** A built file never changes under its name. */
async function file(event) {
  const { request } = event
  const kept = await caches.match(request.url, { ignoreVary: true })
  if (kept) return kept
  const reply = await fetch(request)
  if (isFile(reply)) event.waitUntil(keep(request.url, reply.clone()))
  return reply
}

async function keep(address, reply) {
  const store = await caches.open(own)
  await store.put(address, reply).catch(() => undefined) // a full phone goes on without
}
