import { cpSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'

const types: Record<string, string> = { html: 'text/html', js: 'text/javascript', css: 'text/css' }

/**
 * Serves a copy of the built app, and forwards requests for data to `platform`. A test can answer requests itself: in
 * `answerInstead`, which then returns true.
 */
export async function hostApp(built: string, platform: string) {
  const folder = mkdtempSync(join(tmpdir(), 'tolvo-host-'))
  cpSync(built, folder, { recursive: true })
  const host = {
    folder,
    address: '',
    answerInstead: (_path: string, _response: ServerResponse): boolean => false,
    file: (name: string) => new RegExp(`assets/${name}-[\\w-]+\\.js`),
    close() {
      server.close()
      rmSync(folder, { recursive: true, force: true })
    },
  }
  async function answer(request: IncomingMessage, response: ServerResponse) {
    const path = request.url!.replace(/\?.*/, '')
    if (host.answerInstead(path, response)) return
    const name = path.slice(1).replace(/(^|\/)$/, '$1index.html')
    try {
      const body = readFileSync(join(folder, name))
      const kept = path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache'
      response.setHeader('Content-Type', types[name.replace(/.*\./, '')] ?? '').setHeader('Cache-Control', kept)
      response.end(body)
    } catch {
      if (!path.startsWith('/nomall/')) return response.writeHead(404, { 'Content-Type': 'text/html' }).end('Not found')
      const sent: Buffer[] = []
      for await (const part of request) sent.push(part as Buffer)
      const reply = await fetch(platform + request.url, {
        method: request.method!,
        headers: {
          'Content-Type': request.headers['content-type'] ?? '',
          Authorization: request.headers.authorization ?? '',
        },
        ...(sent.length && { body: Buffer.concat(sent) }),
      })
      response.setHeader('Content-Type', 'application/json').end(Buffer.from(await reply.arrayBuffer()))
    }
  }
  const server = createServer((request, response) => void answer(request, response)).listen(0, 'localhost')
  await once(server, 'listening')
  host.address = `http://localhost:${(server.address() as AddressInfo).port}`
  return host
}

/** Resolves once the phone has stored the server's whole build. */
export const untilStored = (page: Page): Promise<void> =>
  expect
    .poll(
      () =>
        page.evaluate(async () => {
          document.dispatchEvent(new Event('visibilitychange')) // makes the app look for a newer build
          const theirs = await (await fetch('./', { cache: 'no-store' })).text()
          return (await (await caches.match('./'))?.text()) === theirs
        }),
      { interval: 200, timeout: 60_000 }, // a busy machine takes long to store a build
    )
    .toBe(true)
