import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Starts the app on a free port. Its data folder is temporary unless `settings.DATA` names one. */
export async function serveApp(settings = {}, ...flags) {
  const own = settings.DATA ? undefined : mkdtempSync(join(tmpdir(), 'tolvo-'))
  const data = settings.DATA ?? own
  const env = { ...process.env, NODE_ENV: 'production', PORT: '0', DATA: data, ...settings }
  const server = spawn(process.execPath, ['scripts/start.mjs', ...flags], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  const ended = new Promise(resolve => server.once('exit', resolve))
  /** Kills the app at once, so that it can't write into the deleted folder. */
  const stop = (signal = 'SIGKILL') => {
    server.kill(signal)
    if (own) rmSync(own, { recursive: true, force: true, maxRetries: 5 })
    return ended
  }
  process.once('exit', () => stop())
  const addresses = await new Promise((resolve, reject) => {
    let said = ''
    server.stdout.setEncoding('utf8').on('data', text => {
      said += text
      if (said.includes('Sign in')) resolve(said.match(/http:\/\/[^/\s]+/g))
    })
    server.once('exit', () => reject(new Error('The app did not start.')))
  })
  return { address: addresses[0], addresses, folder: `${data}/tolvo-app`, stop }
}
