import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'

let builds = 0

/**
 * Puts a newer build in the place of the one in `folder`: every built file is there under another name, or only half of them,
 * until "the rest" comes. Gives what is new in the names.
 */
export function deployNewerBuild(folder: string, upload: 'whole' | 'half' | 'the rest'): string {
  const [assets, later] = [`${folder}/assets`, `${folder}/later`]
  if (upload === 'the rest') {
    for (const name of readdirSync(later)) renameSync(`${later}/${name}`, `${assets}/${name}`)
    return `newer${builds}`
  }
  const mark = `newer${++builds}`
  const names = readdirSync(assets)
  const renamed = (text: string) =>
    names.reduce((all, name) => all.replaceAll(name, name.replace(/(\.\w+)$/, `-${mark}$1`)), text)
  const rewrite = (from: string, to = from) => writeFileSync(to, renamed(readFileSync(from, 'utf8')))
  mkdirSync(later, { recursive: true })
  for (const [at, name] of names.filter(name => /\.(js|css)$/.test(name)).entries()) {
    rewrite(`${assets}/${name}`, `${upload === 'half' && at % 2 ? later : assets}/${renamed(name)}`)
    rmSync(`${assets}/${name}`)
  }
  rewrite(`${folder}/index.html`)
  writeFileSync(
    `${folder}/sw.js`,
    renamed(readFileSync(`${folder}/sw.js`, 'utf8')).replace(/"build":"\w+"/, `"build":"${mark}"`),
  )
  return mark
}
