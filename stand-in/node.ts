import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { createStandIn, isServerPath } from './standIn'
import { makeWorld, type World } from './world'

const folder = process.env.DATA ?? '.data'
const file = `${folder}/world.json`

/** What was kept, with whatever a newer stand-in knows beside it. */
const kept = (): World => ({
  ...makeWorld(),
  ...(existsSync(file) && (JSON.parse(readFileSync(file, 'utf8')) as World)),
})

const standIn = createStandIn(kept())
let written = JSON.stringify(standIn.world)

/** A file beside the old one takes its place whole, so a stop in between loses nothing. */
function keep() {
  const now = JSON.stringify(standIn.world)
  if (now === written) return
  mkdirSync(folder, { recursive: true })
  writeFileSync(`${file}.new`, now)
  renameSync(`${file}.new`, file)
  written = now
}

/** Answers a request to the platform's server; false for any other. */
export async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const url = new URL(request.url ?? '/', 'http://stand-in')
  if (!isServerPath(url.pathname)) return false
  const body =
    request.method === 'GET' || request.method === 'HEAD' ? null : (Readable.toWeb(request) as ReadableStream)
  const headers = Object.entries(request.headers).map(([name, value]): [string, string] => [name, String(value)])
  const reply = await standIn.handle(
    new Request(url, { method: request.method!, headers, body, duplex: 'half' } as RequestInit),
  )
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.arrayBuffer()))
  if (body) keep()
  return true
}
