import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

const changed = file => statSync(file).mtimeMs
const installed = 'node_modules/.package-lock.json'

/** Installs the packages that the lock file names, unless they are there already. */
export function installPackages() {
  if (existsSync(installed) && changed(installed) >= changed('package-lock.json')) return
  execSync('npm ci --no-audit --no-fund', { stdio: 'inherit' })
}
