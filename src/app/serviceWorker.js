// Keeps what the sign-in page needs on the phone, so that the installed app opens without a network. Each build brings
// a worker and a store of its own; they take over once no window shows the older build any more.

/** `start`: the files that every start loads, `texts`: those of each language. The build fills them in. */
const { start, texts } = __FILES__

const home = registration.scope
const store = `${home} ${start[0]}`
const language = new URL(location.href).searchParams.get('lang')

addEventListener('install', event => event.waitUntil(keepStart()))
addEventListener('activate', event => event.waitUntil(dropOlderBuilds()))
addEventListener('fetch', event => {
  const { method, mode, url } = event.request
  const address = url.replace(/[?#].*/s, '')
  if (method !== 'GET') return
  if (address.startsWith(`${home}assets/`)) event.respondWith(file(event))
  else if (mode === 'navigate' && (address === home || address === `${home}index.html`)) event.respondWith(page(event))
})

async function keepStart() {
  const cache = await caches.open(store)
  const page = await fetch(home, { cache: 'no-store' })
  // The page of another build would ask for files that this store lacks; the next start tries again.
  if (!(await page.clone().text()).includes(start[0])) throw new Error('The server is changing to another build.')
  await cache.addAll([...start, texts[language] ?? texts.en])
  await cache.put(home, page)
}

async function dropOlderBuilds() {
  const names = await caches.keys()
  await Promise.all(
    names.filter(name => name.startsWith(`${home} `) && name !== store).map(name => caches.delete(name)),
  )
}

/** The newest page while the network gives one soon, so a new build shows at the next start. */
async function page({ request }) {
  const kept = await caches.match(home)
  const newest = fetch(request, { cache: 'no-cache' })
  if (!kept) return newest
  const late = new Promise(resolve => setTimeout(resolve, 3000))
  const reply = await Promise.race([newest, late]).catch(() => undefined)
  return reply && reply.status < 500 ? reply : kept
}

/** A built file never changes under its name. */
async function file(event) {
  const { request } = event
  const kept = await caches.match(request.url, { ignoreVary: true })
  if (kept) return kept
  const reply = await fetch(request)
  // Some servers answer with the start page for a file that is gone.
  if (reply.ok && !reply.headers.get('Content-Type')?.includes('html'))
    event.waitUntil(keep(request.url, reply.clone()))
  return reply
}

async function keep(address, reply) {
  const cache = await caches.open(store)
  await cache.put(address, reply).catch(() => undefined) // a full phone goes on without
}
