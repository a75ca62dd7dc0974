import { createReadStream, existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { basename } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { isRecord } from '../src/domain/records'
import { refuse } from './answer'
import { answersPage, replyAsChosen } from './answersPage'
import { sell } from './records/sales'
import type { FileStore } from './files'
import { createStandIn, isServerPath } from './standIn'
import { makeWorld, type World } from './world'

/** How many machines the operator has; each number keeps a world of its own. */
const machines = Number(process.env.MACHINES) || undefined
const folder = process.env.DATA ?? '.data'
const file = `${folder}/world${machines ?? ''}.json`

/** More bytes than the app sends in one request: a video has up to 50 MiB. */
const largestRequest = 60_000_000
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

/** Uploaded files lie beside the records. */
function filesIn(folder: string): FileStore {
  const at = (path: string) => `${folder}/${basename(path)}`
  return {
    async write(path, file) {
      mkdirSync(folder, { recursive: true })
      await writeFile(at(path), file.stream())
    },
    read: (path, start, end) => Readable.toWeb(createReadStream(at(path), { start, end })) as ReadableStream,
    remove: path => rmSync(at(path), { force: true }),
  }
}

const store = filesIn(`${folder}/files${machines ?? ''}`)

/** What was kept. Of records in an older form only who is signed in stays. */
function kept(): World {
  const fresh = makeWorld({ machines })
  const old = written()
  if (!old) return fresh
  if (old.form === fresh.form) return { ...fresh, ...old }
  Object.keys(old.files).forEach(store.remove)
  return { ...fresh, tokens: old.tokens }
}

const standIn = createStandIn(kept(), {}, store)

/** The records as they were last written down, or as they began. */
let last = JSON.stringify(standIn.world)

/** Writes down what has changed. What can't be written is undone; then it says why. */
function keep(): string | undefined {
  const records = JSON.stringify(standIn.world)
  if (records === last) return undefined
  try {
    if (records.length > mostKept) throw new Error(`there is too much in it; remove ${folder} and start again`)
    mkdirSync(folder, { recursive: true })
    // A file beside the old one takes its place whole, so a stop in between loses nothing.
    writeFileSync(`${file}.new`, records)
    renameSync(`${file}.new`, file)
    last = records
    return undefined
  } catch (error) {
    Object.assign(standIn.world, JSON.parse(last))
    return `the stand-in can't keep this in ${folder}: ${(error as Error).message}`
  }
}
/** Lets somebody change the records, or read them, while nobody else does. */
async function answerAndKeep(request: Request): Promise<Response> {
  const { world } = standIn
  const until = world.soldUntil
  sell(world)
  if (world.soldUntil !== until) last = JSON.stringify(world) // nobody's save: after a restart the same is sold again
  const reply = await standIn.handle(request)
  const fault = keep()
  return fault ? Response.json(refuse(fault), { status: 507 }) : reply
}
let turn: Promise<unknown> = Promise.resolve()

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
  const reply = turn.then(() => answerAndKeep(new Request(url, { method, headers, body })))
  turn = reply.catch(() => undefined)
  return reply
}

/** Answers a request to the platform's server, or for the page that decides how; false for any other. */
export async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  const path = url.pathname
  if (path === '/answers') {
    response.setHeader('Content-Type', 'text/html; charset=utf-8').end(answersPage(url))
    return true
  }
  if (!isServerPath(path)) return false
  const usual = () => replyTo(url, request)
  const reply = path.includes('.') ? await usual() : await replyAsChosen(path, usual)
  if (!reply) {
    response.flushHeaders() // without any, browsers send it a second time
    response.destroy()
    return true
  }
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  // Whoever asked may leave in the middle of a video.
  if (reply.body) await pipeline(reply.body, response).catch(() => undefined)
  else response.end()
  return true
}
