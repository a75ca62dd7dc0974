import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { serveApp } from '../../scripts/serve.mjs'

const work = mkdtempSync(join(tmpdir(), 'tolvo-'))
afterAll(() => rmSync(work, { recursive: true }))

/** Creates a file that isn't the app's. */
function foreignFile(name: string) {
  mkdirSync(dirname(join(work, name)), { recursive: true })
  writeFileSync(join(work, name), 'mine')
}

describe('npm start', () => {
  const data = join(work, 'a')
  const start = () => serveApp({ DATA: data })
  let app: Awaited<ReturnType<typeof start>>

  beforeAll(async () => {
    foreignFile('a/app/notes.txt')
    app = await start()
  })
  afterAll(() => app?.stop())

  it('keeps other files in the data folder', () =>
    expect(readFileSync(join(data, 'app/notes.txt'), 'utf8')).toBe('mine'))

  it('survives a request with an invalid address', async () => {
    const reply = await new Promise(resolve => {
      const socket = connect(Number(new URL(app.address).port), 'localhost', () =>
        socket.write('GET http://[ HTTP/1.1\r\nHost: localhost\r\n\r\n'),
      )
      socket.once('data', resolve).once('close', resolve)
      socket.once('data', () => socket.destroy())
    })
    expect(String(reply)).toContain('200 OK')
    expect((await fetch(app.address)).ok).toBe(true)
  })

  it("refuses requests that are larger than any of the app's", async () => {
    const send = (body: BodyInit) => fetch(`${app.address}/nomall/wx/captcha`, { method: 'POST', body })
    expect((await send(new Uint8Array(60_000_001))).status).toBe(413)
    expect((await send(new URLSearchParams({ phone: '1' }))).status).toBe(200)
  })

  describe('an uploaded file', () => {
    /** Uploads a picture, which needs no token. */
    async function save() {
      const body = new FormData()
      body.append('image', new File(['mine'], 'a.png', { type: 'image/png' }))
      const reply = await fetch(`${app.address}/nomall/wx/uploads`, { method: 'POST', body })
      return [reply.status, ((await reply.json()) as { data: { list?: string } }).data.list] as const
    }
    const read = async (path = '') => (await fetch(app.address + path)).text()

    it('is reported as failed if nothing can be written', async () => {
      mkdirSync(join(data, 'world.json.new')) // makes writing fail, like a full disk
      expect(await save()).toEqual([507, undefined])
      rmSync(join(data, 'world.json.new'), { recursive: true })
      expect(await save()).toEqual([200, expect.any(String)])
    })

    it('survives an attempt to start a second app over the same data', async () => {
      const [, path] = await save()
      await expect(start()).rejects.toThrow('did not start')
      expect(await read(path)).toBe('mine')
      expect(await read()).toContain('<title>')
    })

    it('survives a stop of the app right after the upload', async () => {
      const [, path] = await save()
      await app.stop('SIGINT')
      app = await start()
      expect(await read(path)).toBe('mine')
    })
  })
})

it.each(['tolvo-app/notes.txt', 'world.json'])("npm start doesn't overwrite somebody else's %s", async name => {
  const data = name.split('.')[0]!
  foreignFile(join(data, name))
  await expect(serveApp({ DATA: join(work, data) })).rejects.toThrow('did not start')
  expect(readFileSync(join(work, data, name), 'utf8')).toBe('mine')
})

it('npm run dev is reachable only from this machine', async () => {
  const app = await serveApp({}, '--dev')
  expect(app.addresses.map(address => new URL(address).hostname)).toEqual(['localhost'])
  await app.stop()
})
