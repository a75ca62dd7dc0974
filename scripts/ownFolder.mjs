import { accessSync, constants, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { plainError } from './plainError.mjs'

const mark = '.made-by-npm-start'

/** Makes an empty folder, or empties the one that it made before. It never touches anybody else's. */
export function emptyOwnFolder(folder) {
  try {
    mkdirSync(folder, { recursive: true })
    accessSync(folder, constants.W_OK)
  } catch (error) {
    throw plainError(`Nothing can be written to ${folder} (${error.code}). Name another folder in DATA.`)
  }
  const names = readdirSync(folder)
  if (names.length && !names.includes(mark))
    throw plainError(`${folder} holds something else. Name another folder in DATA.`)
  writeFileSync(join(folder, mark), '')
  for (const name of names) if (name !== mark) rmSync(join(folder, name), { recursive: true })
}
