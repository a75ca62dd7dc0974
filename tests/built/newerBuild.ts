import { createHash } from 'node:crypto'
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'

let builds = 0

export const hashOf = (text: string) => createHash('sha256').update(text).digest('base64')

/**
 * Replaces the build in `folder` with a newer one. `the rest` completes a `half` upload. A `crashing` build throws at its start.
 * Returns a text that all names of the newer files contain.
 */
export function deployNewerBuild(folder: string, upload: 'whole' | 'half' | 'the rest' | 'crashing'): string {
  const [assets, later] = [`${folder}/assets`, `${folder}/later`]
  if (upload === 'the rest') {
    for (const name of readdirSync(later)) renameSync(`${later}/${name}`, `${assets}/${name}`)
    return `newer${builds}`
  }
  const mark = `newer${++builds}`
  const names = readdirSync(assets)
  const renamed = (text: string) =>
    names.reduce((all, name) => all.replaceAll(name, name.replace(/(\.\w+)$/, `-${mark}$1`)), text)
  const sums = new Map<string, string>()
  mkdirSync(later, { recursive: true })
  for (const [at, name] of names.filter(name => /\.(js|css)$/.test(name)).entries()) {
    const older = readFileSync(`${assets}/${name}`, 'utf8')
    const newer = upload === 'crashing' && /^start.*js$/.test(name) ? 'throw new Error("crash")' : renamed(older)
    sums.set(hashOf(older), hashOf(newer))
    writeFileSync(`${upload === 'half' && at % 2 ? later : assets}/${renamed(name)}`, newer)
    rmSync(`${assets}/${name}`)
  }
  for (const name of ['index.html', 'sw.js']) {
    const older = readFileSync(`${folder}/${name}`, 'utf8')
    const script = /<script>(.*?)<\/script>/s.exec(older)?.[1] ?? ''
    sums.set(hashOf(script), hashOf(renamed(script))) // the page's security policy contains this hash
    const newer = [...sums].reduce((all, [before, now]) => all.replaceAll(before, now), renamed(older))
    sums.set(hashOf(older), hashOf(newer)) // the service worker contains the page's hash
    writeFileSync(`${folder}/${name}`, newer)
  }
  return mark
}
