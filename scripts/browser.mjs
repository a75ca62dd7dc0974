import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
  'msedge',
  'chrome.exe',
  'msedge.exe',
]
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

/** Chromium without a user interface. Tests run faster with it. */
const windowless = 'chromium-headless-shell'

const onPath = (...names) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap(folder => names.map(name => join(folder, name)))
    .find(existsSync)
const find = forTests =>
  (forTests && onPath(windowless)) || onPath(...names) || usual.find(existsSync) || onPath(windowless)

const onDebianAsRoot = () =>
  process.getuid?.() === 0 &&
  existsSync('/etc/os-release') &&
  /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))

/** Installs the first of these packages that Debian has. */
function installOnDebian(...packages) {
  const install = packages.map(name => `apt-get install -y -qq ${name}`).join(' || ')
  try {
    execSync(`apt-get update -qq && (${install})`, {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      stdio: ['ignore', 'ignore', 'inherit'],
    })
  } catch {
    // `findBrowser` reports that there is no browser.
  }
}

/** The path of the browser that CHROME names, or of an installed one. If there is none, installs Chromium on Debian. */
export function findBrowser({ forTests = false } = {}) {
  const named = process.env.CHROME
  if (named && !existsSync(named)) throw new Error(`CHROME names ${named}, which is not there.`)
  if (!named && !find(forTests) && onDebianAsRoot()) installOnDebian(...(forTests ? [windowless] : []), 'chromium')
  const found = named || find(forTests)
  if (!found) throw new Error('The tests need a Chrome, Chromium or Edge: install one, or name its path in CHROME.')
  return found
}

/** Turn off the browser's own requests, which fail on closed networks. */
export const quietFlags = [
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
]
