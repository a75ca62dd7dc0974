// Stores whole builds of the app on the phone, so that it opens at once and offline. Each build brings a worker, which fills its
// own cache before it makes the next start open that build. The active worker serves all stored builds. So older windows keep
// working, and no worker has to take over while a page is being opened.

/**
 * Filled in when a build is made. `build`: the SHA-256 of its HTML page, which identifies it; `start`: the files of its first
 * pages; `texts`: the file of each language; `sums`: the SHA-256 of every file.
 */
const { build, start, texts, sums } = __FILES__

const home = registration.scope
/** This build's cache. */
const own = `${home} ${build}`
/** This cache has the HTML page of the newest build that is stored whole, under `home`, and the three entries below. */
const newest = `${home} newest`
/** A copy of that page. It stays, for offline starts, if a newer build doesn't fit on the phone. */
const spare = `${home}?spare`
/** Exists from a start until the app reports that it runs. */
const unconfirmed = `${home}?begun`
/** Holds the time at which the app's address first returned something other than the app. */
const missed = `${home}?missed`
const language = new URL(location.href).searchParams.get('lang')
/** The files to store in advance: first those for a start, then all other scripts and styles but the texts of other languages. */
const opening = [...start, texts[language] ?? texts.en]
const others = Object.keys(sums).filter(
  name => /\.(js|css)$/.test(name) && !start.includes(name) && !Object.values(texts).includes(name),
)

addEventListener('install', event => event.waitUntil(fill()))
addEventListener('activate', event => event.waitUntil(clients.claim()))
addEventListener('message', event => event.waitUntil(handleMessage(event.data).catch(() => undefined)))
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
 * Replaces the server's headers of a file by our own content type. With a wrong one, the app wouldn't start for as long as the file
 * is stored.
 */
async function plain(name, reply) {
  const type = types[name.replace(/.*\./, '')]
  if (String([...reply.headers]) === `content-type,${type}`) return reply // with which the browser has cached the compiled code
  return new Response(await reply.blob(), { headers: { 'Content-Type': type } })
}
const plainPage = text => new Response(text, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })

/** A timeout. A request without a reply would block all later update checks until the browser ends the worker. */
const within = seconds => ({ signal: AbortSignal.timeout(seconds * 1000) })

/**
 * Requests the app's address. Rejects without a reply, or on a server error. A redirect to another host is a reply. `isApp`: the
 * reply is the whole page of some build, from this very folder. The address is then no longer `missed`.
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
/** Whether a file is complete: an interrupted upload or download leaves half of it. Other builds' files can't be checked. */
const isWhole = async (name, reply) => !sums[name] || (await sumOf(reply.clone())) === sums[name]

/** The copy of a file from any stored build. Deletes an incomplete one, or every later build would reuse it. */
async function kept(name) {
  const found = await caches.match(name)
  if (!found || (await isWhole(name, found))) return found
  for (const store of await caches.keys()) await (await caches.open(store)).delete(name)
}

/** Downloads a file. Bypasses the browser's cache if that holds half of it, or an error that the server let it cache. */
async function fetched(name, limits) {
  for (const cache of ['default', 'reload']) {
    const reply = await fetch(name, { ...limits, cache })
    if (reply.ok && (await isWhole(name, reply))) return reply
  }
  throw new Error(`The server does not have ${name} yet.`)
}

function rethrowUnlessFull(error) {
  if (error.name !== 'QuotaExceededError') throw error
}
const keptOrFetched = async name => (await kept(name)) ?? fetched(name, within(60))

/**
 * Stores the missing files, in sequence to leave the user bandwidth. Rejects while the server lacks part of the build. The next
 * update check continues from there.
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
    rethrowUnlessFull(error)
    const older = await (await starts.match(home))?.text()
    await starts.delete(home) // the next start asks the server, or a full phone would stay with the older build
    // Older workers stored no `spare`.
    if (older && !(await starts.match(spare))) await starts.put(spare, plainPage(older)).catch(() => undefined)
  }
}

/** Makes the next start open this build, which is now stored whole. */
async function opensNext(text) {
  const starts = await caches.open(newest)
  for (const name of [spare, home]) await starts.put(name, plainPage(text))
  await starts.delete(unconfirmed)
}

/**
 * The server's page, if it is a different one and the server has all files for it, in the current language. An upload may be half
 * done.
 */
async function newerPage(known) {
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
 * The page of the newest stored build. Asks the server first if that build's last start has failed, or if a newer one didn't fit.
 */
async function page(event) {
  event.waitUntil(tidy(event).catch(() => undefined))
  const starts = await caches.open(newest)
  const [held, older, hasFailed] = await Promise.all([home, spare, unconfirmed].map(name => starts.match(name)))
  if (!held && !older) return fetch(event.request)
  const known = await (held ?? older).text()
  const newer = (!held || hasFailed) && (await newerPage(known).catch(() => undefined))
  event.waitUntil(newer ? starts.delete(unconfirmed) : starts.put(unconfirmed, new Response()))
  return plainPage(newer || known)
}

let filling
/**
 * Handles the app's messages: it has `started`, or `looked` for a newer build. A build that didn't fit on the phone may fit now,
 * and a `missed` address may have the app again.
 */
async function handleMessage(news) {
  const starts = await caches.open(newest)
  if (news !== 'looked') await starts.delete(unconfirmed) // older builds send another word for `started`
  if (!(await starts.match(home))) await (filling ??= fill().finally(() => (filling = undefined)))
  else if (await starts.match(missed)) await ask()
}

/** Whether the starting window is the only one. */
async function isAlone({ clientId, resultingClientId }) {
  const windows = await clients.matchAll({ type: 'window', includeUncontrolled: true })
  return !windows.some(({ id }) => id !== clientId && id !== resultingClientId)
}

/**
 * Deletes older builds, except the newest whole one, if no other window is open. Deletes everything once the address `isGivenUp`.
 */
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
  // This start still needs its files. The next one loads the page from the server, and deletes the rest.
  const held = await Promise.all([home, spare].map(name => starts.delete(name)))
  if (!held.includes(true) && alone) {
    await drop([...builds, newest])
    await registration.unregister()
  }
}

/**
 * Whether a `missed` address has lost the app for good: the server answers 410 for the worker's file, or a day has passed. A
 * captive portal or a repair takes less.
 */
async function isGivenUp(starts) {
  const { status } = await fetch(location.href, { cache: 'no-store', redirect: 'manual' })
  const since = await (await starts.match(missed)).text()
  return status === 410 || Date.now() - Number(since) > 86_400_000
}

async function file(event, name) {
  const found = await stored(event.request, name).catch(() => undefined) // if the storage fails, the network helps
  if (found) return plain(name, found)
  const reply = await plain(name, await fetched(name))
  const copy = reply.clone()
  const keep = async () => (await caches.open(own)).put(name, copy)
  if (sums[name] && !filling) event.waitUntil(keep().catch(() => undefined)) // a full phone works without it
  return reply
}
/** The stored copy of a file. With `reload`, the page has received an incomplete one, so this build's copy is checked, too. */
async function stored({ cache }, name) {
  const mine = cache !== 'reload' && (await (await caches.open(own)).match(name))
  return mine || kept(name)
}
