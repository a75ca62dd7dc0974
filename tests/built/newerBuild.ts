import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

/** Puts a newer build in the place of the one in `folder`: every built file is there under another name. */
export function deployNewerBuild(folder: string): void {
  const assets = readdirSync(`${folder}/assets`)
  const renamed = (text: string) =>
    assets.reduce((all, name) => all.replaceAll(name, name.replace(/(\.\w+)$/, '-newer$1')), text)
  const rewrite = (from: string, to = from) => writeFileSync(to, renamed(readFileSync(from, 'utf8')))
  for (const name of assets.filter(name => /\.(js|css)$/.test(name))) {
    rewrite(`${folder}/assets/${name}`, `${folder}/assets/${renamed(name)}`)
    rmSync(`${folder}/assets/${name}`)
  }
  rewrite(`${folder}/index.html`)
  rewrite(`${folder}/sw.js`)
}
