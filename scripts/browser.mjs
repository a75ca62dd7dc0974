import { execFileSync, execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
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

const find = () =>
  [
    ...(process.env.PATH ?? '').split(delimiter).flatMap(folder => names.map(name => join(folder, name))),
    ...usual,
  ].find(existsSync)

/** Full path of a Chrome, Chromium or Edge: the one that CHROME names, else one that is there, else Debian's package. */
export function findBrowser() {
  if (process.env.CHROME) return process.env.CHROME
  const found = find()
  if (found) return found
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    execSync('apt-get update -qq && apt-get install -y -qq chromium fonts-noto-cjk', {
      stdio: ['ignore', 'ignore', 'inherit'],
    })
    return execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
  }
  throw new Error('The tests need a Chrome, Chromium or Edge: install one, or name its path in CHROME.')
}

/** Keep a browser quiet on a closed network. */
export const quietFlags = [
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
]
