import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const installed = 'node_modules/.package-lock.json'
const packages = file => JSON.parse(readFileSync(file, 'utf8')).packages

function complete() {
  if (!existsSync(installed)) return false
  const there = packages(installed)
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || there[path]?.version === version,
  )
}

/** Installs the packages that the lock file names, unless they are there already. */
export function installPackages() {
  if (!complete()) execSync('npm ci --include=dev --no-audit --no-fund', { stdio: ['ignore', 'inherit', 'inherit'] })
}
