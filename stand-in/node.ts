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

/** How many machines the operator has. Changing this number switches to another saved `World`. */
const machines = Number(process.env.MACHINES) || undefined
const folder = process.env.DATA ?? '.data'
const file = `${folder}/world${machines ?? ''}.json`

/** In bytes. The app's largest upload is a video of 50 MiB. */
const largestRequest = 60_000_000
/** In characters of the saved `World`. Changes that exceed it are refused. */
const mostKept = 200_000_000

/** Throws if the file isn't a saved `World`: the next save would overwrite it. */
function readSaved(): World | undefined {
  if (!existsSync(file)) return undefined
  try {
    const old = JSON.parse(readFileSync(file, 'utf8')) as World
    if (isRecord(old.tokens)) return old
  } catch {
    // Not JSON, so not ours.
  }
  throw new Error(`${file} holds something else. Name another folder in DATA.`)
}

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

/** If the structure of the records has changed, keeps only the sign-ins. */
function loadWorld(): World {
  const fresh = makeWorld({ machines })
  const old = readSaved()
  if (!old) return fresh
  if (old.form === fresh.form) return { ...fresh, ...old }
  Object.keys(old.files).forEach(store.remove)
  return { ...fresh, tokens: old.tokens }
}

const standIn = createStandIn(loadWorld(), {}, store)

let lastSaved = JSON.stringify(standIn.world)

/** Saves the world if it has changed. If that fails, undoes the change and returns the reason. */
function saveWorld(): string | undefined {
  const records = JSON.stringify(standIn.world)
  if (records === lastSaved) return undefined
  try {
    if (records.length > mostKept) throw new Error(`there is too much in it; remove ${folder} and start again`)
    mkdirSync(folder, { recursive: true })
    // If the process stops while writing, the old file is still complete.
    writeFileSync(`${file}.new`, records)
    renameSync(`${file}.new`, file)
    lastSaved = records
    return undefined
  } catch (error) {
    Object.assign(standIn.world, JSON.parse(lastSaved))
    return `the stand-in can't keep this in ${folder}: ${(error as Error).message}`
  }
}
/** Must run for one request at a time: if saving fails, all unsaved changes are undone. */
async function answerAndKeep(request: Request): Promise<Response> {
  const { world } = standIn
  const until = world.soldUntil
  sell(world)
  if (world.soldUntil !== until) lastSaved = JSON.stringify(world) // not worth saving: a restart creates the same sales
  const reply = await standIn.handle(request)
  const fault = saveWorld()
  return fault ? Response.json(refuse(fault), { status: 507 }) : reply
}
/** The answer to the last POST. The next POST waits for it. */
let turn: Promise<unknown> = Promise.resolve()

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

/** Answers requests for the platform's server and for `/answers`. Returns false for all others. */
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
    response.flushHeaders() // without headers, browsers resend the request
    response.destroy()
    return true
  }
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  // The browser may abort in the middle of a video.
  if (reply.body) await pipeline(reply.body, response).catch(() => undefined)
  else response.end()
  return true
}
