import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Starts the built app with the stand-in as `npm start` does, on a free port and over a data folder of its own. */
export async function serveApp(settings = {}) {
  const data = mkdtempSync(join(tmpdir(), 'tolvo-'))
  const env = { ...process.env, NODE_ENV: 'production', PORT: '0', DATA: data, ...settings }
  const server = spawn(process.execPath, ['scripts/start.mjs'], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  const stop = () => {
    server.kill()
    rmSync(data, { recursive: true, force: true })
  }
  process.once('exit', stop)
  const address = await new Promise((resolve, reject) => {
    let said = ''
    server.stdout.setEncoding('utf8').on('data', text => {
      said += text
      const found = /http:\/\/localhost:\d+/.exec(said)
      if (found) resolve(found[0])
    })
    server.once('exit', () => reject(new Error('The app did not start.')))
  })
  return { address, folder: `${data}/app`, stop }
}
