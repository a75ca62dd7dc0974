import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { createStandIn, isServerPath } from './standIn'
import { makeWorld, type World } from './world'

/** How many machines the operator has; each number keeps a world of its own. */
const machines = Number(process.env.MACHINES) || undefined
const folder = process.env.DATA ?? '.data'
const file = `${folder}/world${machines ?? ''}.json`

/** What was kept. Of records in an older form only who is signed in stays. */
function kept(): World {
  const fresh = makeWorld({ machines })
  if (!existsSync(file)) return fresh
  const old = JSON.parse(readFileSync(file, 'utf8')) as World
  return old.form === fresh.form ? { ...fresh, ...old } : { ...fresh, tokens: old.tokens }
}

const standIn = createStandIn(kept())

/** A file beside the old one takes its place whole, so a stop in between loses nothing. */
function keep() {
  mkdirSync(folder, { recursive: true })
  writeFileSync(`${file}.new`, JSON.stringify(standIn.world))
  renameSync(`${file}.new`, file)
}
let pending: NodeJS.Timeout | undefined
/** Writes once after a burst of requests. */
function keepSoon() {
  clearTimeout(pending)
  pending = setTimeout(keep, 200)
}

/** Answers a request to the platform's server; false for any other. */
export async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  if (!isServerPath(url.pathname)) return false
  const body =
    request.method === 'GET' || request.method === 'HEAD' ? null : (Readable.toWeb(request) as ReadableStream)
  const headers = Object.entries(request.headers).map(([name, value]): [string, string] => [name, String(value)])
  const reply = await standIn.handle(
    new Request(url, { method: request.method!, headers, body, duplex: 'half' } as RequestInit),
  )
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.arrayBuffer()))
  if (body) keepSoon()
  return true
}
