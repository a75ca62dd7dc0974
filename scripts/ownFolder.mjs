import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimes,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { plainError } from './plainError.mjs'

const mark = '.made-by-npm-start'

function makeFolder(folder) {
  try {
    mkdirSync(folder, { recursive: true })
    accessSync(folder, constants.W_OK)
  } catch (error) {
    throw plainError(`Nothing can be written to ${folder} (${error.code}). Name another folder in DATA.`)
  }
}

function isAlive(id) {
  try {
    return process.kill(id, 0)
  } catch (error) {
    return error.code === 'EPERM' // it runs, but for another user
  }
}

/** Reserves a folder for this process until it ends. */
export function claimFolder(folder) {
  const file = join(folder, '.running')
  // A killed process leaves this file but no longer renews it. Another process may have got the same id since.
  const isFresh = existsSync(file) && Date.now() - statSync(file).mtimeMs < 10_000
  if (isFresh && isAlive(Number(readFileSync(file, 'utf8'))))
    throw plainError(`tolvo is already running over ${folder}. Stop it first, or name another folder in DATA.`)
  makeFolder(folder)
  writeFileSync(file, String(process.pid))
  setInterval(() => utimes(file, new Date(), new Date(), () => undefined), 2000).unref()
  process.once('exit', () => rmSync(file, { force: true }))
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit())
}

/** Creates or empties a folder, and marks it as ours. Throws if it has files but no mark. */
export function emptyOwnFolder(folder) {
  makeFolder(folder)
  const names = readdirSync(folder)
  if (names.length && !names.includes(mark))
    throw plainError(`${folder} holds something else. Name another folder in DATA.`)
  writeFileSync(join(folder, mark), '')
  for (const name of names) if (name !== mark) rmSync(join(folder, name), { recursive: true })
}
