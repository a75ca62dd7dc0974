// Keeps a whole build on the phone, so that the app opens at once and without a network. Each build brings a worker, which
// fills a store of its own before it says that the next start is this build. Whichever worker is at work serves them all: older
// windows go on with their files, and no worker has to take over while a page is being opened.

/**
 * The build fills them in. `build`: the SHA-256 of its page, which names it; `start`: the files that its first pages need; `texts`:
 * those of each language; `sums`: the SHA-256 of every file.
 */
const { build, start, texts, sums } = __FILES__

const home = registration.scope
const own = `${home} ${build}`
/** Holds the page that starts the newest build that lies whole on the phone, and what follows here. */
const newest = `${home} newest`
/** The same page once more: it stays when there is no room for a newer build, for a start without a network. */
const spare = `${home}?spare`
/** There from the begin of a start until the app says that it runs. */
const begun = `${home}?begun`
/** Since when the address has answered, but not with the app. */
const missed = `${home}?missed`
const language = new URL(location.href).searchParams.get('lang')
/** What the phone holds of a build: first what it needs to open, then all but other texts and what few people ever need. */
const opening = [...start, texts[language] ?? texts.en]
const others = Object.keys(sums).filter(
  name => /\.(js|css)$/.test(name) && !start.includes(name) && !Object.values(texts).includes(name),
)

addEventListener('install', event => event.waitUntil(fill()))
addEventListener('activate', event => event.waitUntil(clients.claim()))
addEventListener('message', event => event.waitUntil(appRuns(event.data).catch(() => undefined)))
addEventListener('fetch', event => {
  const { method, mode, url } = event.request
  const address = url.replace(/[?#].*/s, '')
  if (method !== 'GET') return
  if (address.startsWith(`${home}assets/`)) event.respondWith(file(event, address.slice(home.length)))
  else if (mode === 'navigate' && (address === home || address === `${home}index.html`))
    event.respondWith(page(event).catch(() => fetch(event.request)))
})

const types = {
  js: 'text/javascript',
  css: 'text/css',
  wasm: 'application/wasm',
  png: 'image/png',
  svg: 'image/svg+xml',
}
/**
 * Files are kept and opened with a type of our own, and without the server's headers: those may be wrong for a while, and would
 * lock the phone out for as long as it holds them.
 */
async function plain(name, reply) {
  const type = types[name.replace(/.*\./, '')]
  if (String([...reply.headers]) === `content-type,${type}`) return reply // the browser keeps what it has compiled of that one
  return new Response(await reply.blob(), { headers: { 'Content-Type': type } })
}
const plainPage = text => new Response(text, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })

/** One request that is never answered would hold back every later look, too, until the browser ends the worker. */
const within = seconds => ({ signal: AbortSignal.timeout(seconds * 1000) })

/**
 * What the address answers; fails when nothing does. One that leads to another host is an answer, too. `isApp`: it is the whole
 * page of some build, from this very folder, and the address is no longer `missed`.
 */
async function ask(limits = within(20)) {
  const options = { ...limits, cache: 'no-store', mode: 'same-origin' }
  const reply = await fetch(home, options).catch(() => fetch(home, { ...options, redirect: 'manual' }))
  if (reply.status >= 500) throw new Error('The server is out of order.')
  const text = await reply.text()
  const isApp = reply.ok && new URL('.', reply.url).href === home && /assets\/start-.*<\/html>/s.test(text)
  if (isApp) await (await caches.open(newest)).delete(missed)
  return { text, isApp }
}

async function sumOf(reply) {
  const sum = await crypto.subtle.digest('SHA-256', await reply.arrayBuffer())
  return btoa(String.fromCharCode(...new Uint8Array(sum)))
}
/** Whether a file is as it was built: an upload or a line that breaks off leaves half of it. Another build's can't be told. */
const isWhole = async (name, reply) => !sums[name] || (await sumOf(reply.clone())) === sums[name]

/** A copy that any build has kept. One that isn't whole is thrown away, or every later build would take it over. */
async function kept(name) {
  const found = await caches.match(name)
  if (!found || (await isWhole(name, found))) return found
  for (const store of await caches.keys()) await (await caches.open(store)).delete(name)
}

/** From the server; past the browser's cache when that holds half a file, or an error that a server lets be kept. */
async function fetched(name, limits) {
  for (const cache of ['default', 'reload']) {
    const reply = await fetch(name, { ...limits, cache })
    if (reply.ok && (await isWhole(name, reply))) return reply
  }
  throw new Error(`The server does not have ${name} yet.`)
}

function unlessFull(error) {
  if (error.name !== 'QuotaExceededError') throw error
}
const keptOrFetched = async name => (await kept(name)) ?? fetched(name, within(60))

/**
 * Fetches what is still missing, one file after another: the user has the line first. Fails while the server doesn't have the
 * whole build; the next look goes on from there.
 */
async function fill() {
  const { text, isApp } = await ask()
  if (!isApp || (await sumOf(plainPage(text))) !== build) throw new Error('The server has another build.')
  const [store, starts] = await Promise.all([caches.open(own), caches.open(newest)])
  try {
    for (const name of [...opening, ...others])
      if (!(await store.match(name))) await store.put(name, await plain(name, await keptOrFetched(name)))
    await opensNext(text)
  } catch (error) {
    unlessFull(error)
    const older = await (await starts.match(home))?.text()
    await starts.delete(home) // a full phone starts from the network, or it would stay with the older build
    // Workers of before had no spare.
    if (older && !(await starts.match(spare))) await starts.put(spare, plainPage(older)).catch(() => undefined)
    await replaceOlder(text)
  }
}

/** The page of this build, which lies there whole. */
async function opensNext(text) {
  const starts = await caches.open(newest)
  for (const name of [spare, home]) await starts.put(name, plainPage(text))
  await starts.delete(begun)
}

/**
 * Whether no window needs the older build of a phone without room for two: the only one that is open has the server's. A worker
 * that was woken since then can't tell, and leaves it to the next start.
 */
let isOlderFree = false
/** While one build takes the place of another neither is whole, and a start waits. */
let replacing
/**
 * Without room for two builds the older one gives way, once all of this one has come and what it needs to open lies there: the
 * network, the worker or the power may end at any moment.
 */
async function replaceOlder(text) {
  const [store, starts] = await Promise.all([caches.open(own), caches.open(newest)])
  const page = await starts.match(spare)
  const name = page && `${home} ${await sumOf(page)}`
  if (!isOlderFree || !name || name === own) return
  for (const name of opening) if (!(await store.match(name))) return
  const older = await caches.open(name)
  const given = await Promise.all((await older.matchAll()).map(reply => reply.arrayBuffer()))
  const coming = new Map()
  for (const name of others) coming.set(name, await (await keptOrFetched(name)).arrayBuffer())

  const sizeOf = contents => contents.reduce((sum, { byteLength }) => sum + byteLength, 0)
  const replace = async () => {
    for (const name of others) await store.delete(name) // or there may be no room for the page
    await starts.put(spare, plainPage(text))
    for (const file of await older.keys()) await older.delete(file)
    for (const [name, content] of coming) await store.put(name, await plain(name, new Response(content)))
    await opensNext(text)
  }
  if (isOlderFree && sizeOf([...coming.values()]) < sizeOf(given)) await (replacing = replace())
}

/**
 * The server's page, where it is another one and all that its first page needs is there whole, in the language in use: an upload
 * may have come half way.
 */
async function mended(known) {
  const limits = within(3)
  const { text, isApp } = await ask(limits)
  if (!isApp || text === known) return undefined
  const links = [...text.matchAll(/"\.\/(assets\/(?:texts-(\w+)-)?[^"]+)" integrity="([^"]+)/g)]
  await Promise.all(
    links.map(async ([, name, texts = language, integrity]) => {
      if (texts !== language) return
      const from = cache => fetch(name, { ...limits, cache, integrity })
      await from('default').catch(() => from('reload'))
    }),
  )
  return text
}

/**
 * After a start that came to nothing the server is asked first: it may have mended the build. When it has another one that comes
 * to nothing, too, the next start is the phone's own again.
 */
async function page(event) {
  isOlderFree = false
  await replacing?.catch(() => undefined)
  event.waitUntil(tidy(event).catch(() => undefined))
  const starts = await caches.open(newest)
  const [held, hasFailed] = await Promise.all([starts.match(home), starts.match(begun)])
  if (!held) return pageWithoutRoom(event, await starts.match(spare))
  const known = await held.text()
  const other = hasFailed && (await mended(known).catch(() => undefined))
  event.waitUntil(other ? starts.delete(begun) : starts.put(begun, new Response()))
  return plainPage(other || known)
}

/** The server's page, but the older build where that isn't the app, or not all is there that the newer one's first page needs. */
async function pageWithoutRoom(event, older) {
  if (!older) return fetch(event.request)
  const known = await older.text()
  const newer = await mended(known).catch(() => undefined)
  isOlderFree = Boolean(newer) && (await isAlone(event))
  return plainPage(newer ?? known)
}

let filling
/**
 * The app has `started`, or `looked` for a newer build: one that found no room may find some now, and an address that was missed
 * may have the app again.
 */
async function appRuns(news) {
  const starts = await caches.open(newest)
  if (news !== 'looked') await starts.delete(begun) // older builds say it in other words
  if (!(await starts.match(home))) await (filling ??= fill().finally(() => (filling = undefined)))
  else if (await starts.match(missed)) await ask()
}

/** Whether no other window is open than the one that begins. */
async function isAlone({ clientId, resultingClientId }) {
  const windows = await clients.matchAll({ type: 'window', includeUncontrolled: true })
  return !windows.some(({ id }) => id !== clientId && id !== resultingClientId)
}

/** At a start with no other window open nobody needs older builds any more, but for the newest that is whole. */
async function tidy(event) {
  const alone = await isAlone(event)
  const builds = (await caches.keys()).filter(name => name.startsWith(`${home} `) && name !== newest)
  const drop = names => Promise.all(names.map(name => caches.delete(name)))
  const starts = await caches.open(newest)
  const whole = await starts.match(spare)
  const needed = whole && `${home} ${await sumOf(whole)}`
  if (alone) await drop(builds.slice(0, builds.indexOf(own)).filter(name => name !== needed))

  if ((await ask()).isApp) return
  if (!(await starts.match(missed))) await starts.put(missed, new Response(Date.now()))
  if (!(await isGivenUp(starts))) return
  // This start still needs its files. From the next one on the browser follows the address, and nothing stays behind.
  const held = await Promise.all([home, spare].map(name => starts.delete(name)))
  if (!held.includes(true) && alone) {
    await drop([...builds, newest])
    await registration.unregister()
  }
}

/**
 * Whether an address that is missed says that it stays so, by the status 410 for the worker's file, or has been missed for a day:
 * a portal or a repair takes less.
 */
async function isGivenUp(starts) {
  const { status } = await fetch(location.href, { cache: 'no-store', redirect: 'manual' })
  const since = await (await starts.match(missed)).text()
  return status === 410 || Date.now() - Number(since) > 86_400_000
}

async function file(event, name) {
  const found = await stored(event.request, name).catch(() => undefined) // where storage is out of order the network helps
  if (found) return plain(name, found)
  const reply = await plain(name, await fetched(name))
  const copy = reply.clone()
  const keep = async () => (await caches.open(own)).put(name, copy)
  if (sums[name] && !filling) event.waitUntil(keep().catch(() => undefined)) // a full phone goes on without
  return reply
}
/** Who asks past the browser's cache had a file that wasn't whole: then this build's copy is checked, too. */
async function stored({ cache }, name) {
  const mine = cache !== 'reload' && (await (await caches.open(own)).match(name))
  return mine || kept(name)
}
