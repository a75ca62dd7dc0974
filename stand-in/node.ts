import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { isRecord } from '../src/domain/records'
import { refuse } from './answer'
import { createStandIn, isServerPath } from './standIn'
import { makeWorld, type World } from './world'

/** How many machines the operator has; each number keeps a world of its own. */
const machines = Number(process.env.MACHINES) || undefined
const folder = process.env.DATA ?? '.data'
const file = `${folder}/world${machines ?? ''}.json`

/** More bytes than the app sends in one request, a video included. */
const largestRequest = 50_000_000
/** Letters of the written records from which on nothing more is taken in. */
const mostKept = 200_000_000

/** What an earlier run has written; anything else under that name is somebody's own and stays as it is. */
function written(): World | undefined {
  if (!existsSync(file)) return undefined
  try {
    const old = JSON.parse(readFileSync(file, 'utf8')) as World
    if (isRecord(old.tokens)) return old
  } catch {
    // Not ours either.
  }
  throw new Error(`${file} holds something else. Name another folder in DATA.`)
}

/** What was kept. Of records in an older form only who is signed in stays. */
function kept(): World {
  const fresh = makeWorld({ machines })
  const old = written()
  if (!old) return fresh
  return old.form === fresh.form ? { ...fresh, ...old } : { ...fresh, tokens: old.tokens }
}

const standIn = createStandIn(kept())

let full = false
/** A file beside the old one takes its place whole, so a stop in between loses nothing. */
function keep() {
  pending = undefined
  try {
    full = true // unless they can be written down
    const records = JSON.stringify(standIn.world)
    full = records.length > mostKept
    mkdirSync(folder, { recursive: true })
    writeFileSync(`${file}.new`, records)
    renameSync(`${file}.new`, file)
  } catch (error) {
    process.emitWarning(`What was saved is lost at a restart: ${String(error)}`)
  }
}
let pending: NodeJS.Timeout | undefined

/** The whole body; undefined when it is too large. */
async function bodyOf(request: IncomingMessage): Promise<Buffer<ArrayBuffer> | undefined> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length
    if (size > largestRequest) parts.length = 0
    else parts.push(part)
  }
  return size > largestRequest ? undefined : Buffer.concat(parts)
}

async function replyTo(url: URL, request: IncomingMessage): Promise<Response> {
  const { method = 'GET' } = request
  const headers = Object.entries(request.headers).map(([name, value]): [string, string] => [name, String(value)])
  if (method === 'GET' || method === 'HEAD') return standIn.handle(new Request(url, { method, headers }))
  const body = await bodyOf(request)
  if (!body) return Response.json(refuse('the stand-in takes no request as large as this'), { status: 413 })
  if (full) return Response.json(refuse(`the stand-in is full: remove ${folder} and start it again`), { status: 507 })
  const reply = await standIn.handle(new Request(url, { method, headers, body }))
  pending ??= setTimeout(keep, 200) // once for a burst of requests
  return reply
}

/** Answers a request to the platform's server; false for any other. */
export async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  if (!isServerPath(url.pathname)) return false
  const reply = await replyTo(url, request)
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.arrayBuffer()))
  return true
}
