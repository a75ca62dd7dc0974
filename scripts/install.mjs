import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { plainError, sayPlainErrors } from './plainError.mjs'

const installed = 'node_modules/.package-lock.json'
const packages = file => JSON.parse(readFileSync(file, 'utf8')).packages

function complete() {
  if (!existsSync(installed)) return false
  const there = packages(installed)
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || there[path]?.version === version,
  )
}

/** Must precede the installation: under an old Node, npm leaves out packages that a newer Node needs. */
function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (!((major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22))
    throw plainError(`tolvo needs Node 20.19, or 22.12 and newer. This is ${process.version}.`)
}

/** Installs the packages of the lock file, if any is missing. */
export function installPackages() {
  sayPlainErrors()
  checkNode()
  if (!complete()) execSync('npm ci --include=dev --no-audit --no-fund', { stdio: ['ignore', 'inherit', 'inherit'] })
}
