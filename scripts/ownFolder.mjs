import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const mark = '.made-by-npm-start'

/** Makes an empty folder, or empties the one that it made before. It never touches anybody else's. */
export function emptyOwnFolder(folder) {
  mkdirSync(folder, { recursive: true })
  const names = readdirSync(folder)
  if (names.length && !names.includes(mark))
    throw new Error(`${folder} holds something else. Name another folder in DATA.`)
  writeFileSync(join(folder, mark), '')
  for (const name of names) if (name !== mark) rmSync(join(folder, name), { recursive: true })
}
