// Drives the installed Firefox and WebKit by WebDriver commands, without an npm package.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const onPath = (...names) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap(folder => names.map(name => join(folder, name)))
    .find(existsSync)

async function whenReady(ask) {
  for (const end = Date.now() + 30_000; Date.now() < end; await wait(50)) {
    const answer = await ask()
    if (answer) return answer
  }
  throw new Error('The browser does not start.')
}

/** Starts a session, and closes the browser if that fails. */
async function opened(close, start) {
  try {
    return { send: await start(), close }
  } catch (fault) {
    await close()
    throw fault
  }
}

async function end(program) {
  if (program.exitCode !== null || program.signalCode) return
  program.kill()
  await once(program, 'close')
}

/** A message is JSON, preceded by its length in bytes and a colon. */
async function* messages(socket) {
  let heard = Buffer.alloc(0)
  for await (const part of socket) {
    heard = Buffer.concat([heard, part])
    for (;;) {
      const colon = heard.indexOf(':')
      const length = colon + 1 + Number(heard.subarray(0, Math.max(colon, 0)))
      if (colon < 0 || heard.length < length) break
      yield JSON.parse(heard.subarray(colon + 1, length))
      heard = heard.subarray(length)
    }
  }
}

/** Firefox accepts the commands itself, over a socket. */
async function openFirefox() {
  const program = onPath('firefox', 'firefox-esr') ?? '/Applications/Firefox.app/Contents/MacOS/firefox'
  if (!existsSync(program)) throw new Error('Firefox is missing; on Debian it is in the package firefox-esr.')
  const profile = mkdtempSync(join(tmpdir(), 'tolvo-'))
  writeFileSync(join(profile, 'user.js'), 'user_pref("marionette.port", 0);') // any free port
  const firefox = spawn(program, ['--marionette', '--headless', '--no-remote', '--profile', profile], {
    stdio: 'ignore',
  })
  let socket
  async function close() {
    socket?.destroy()
    await end(firefox)
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
  }
  return opened(close, async () => {
    const portFile = join(profile, 'MarionetteActivePort')
    const port = await whenReady(() => existsSync(portFile) && Number(readFileSync(portFile, 'utf8')))
    socket = connect(port, '127.0.0.1')
    const replies = messages(socket)
    await replies.next() // Firefox's greeting
    const send = async (command, fields = {}) => {
      const message = JSON.stringify([0, 1, `WebDriver:${command}`, fields])
      socket.write(`${Buffer.byteLength(message)}:${message}`)
      const [, , error, result] = (await replies.next()).value
      if (error) throw new Error(error.message)
      return result.value
    }
    await send('NewSession')
    return send
  })
}

const paths = {
  Navigate: () => 'url',
  Back: () => 'back',
  Refresh: () => 'refresh',
  SetWindowRect: () => 'window/rect',
  ExecuteScript: () => 'execute/sync',
  ElementClick: ({ id }) => `element/${id}/click`,
  ElementSendKeys: ({ id }) => `element/${id}/value`,
}

/** A virtual screen, if the machine has none. */
async function screen() {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env
  if (DISPLAY || WAYLAND_DISPLAY) return undefined
  if (!onPath('Xvfb')) throw new Error('WebKit needs a screen; on Debian the package xvfb brings one.')
  const program = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1024x1024x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = await once(program.stdio[3], 'data')
  return { program, DISPLAY: `:${String(number).trim()}` }
}

async function freePort() {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address()
  server.close()
  return port
}

/** A separate program accepts the commands for WebKit, over HTTP. */
async function openWebKit() {
  if (!onPath('WebKitWebDriver'))
    throw new Error('WebKit is missing; on Debian it is in the package webkit2gtk-driver.')
  const shown = await screen()
  const port = await freePort()
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], {
    stdio: 'ignore',
    env: { ...process.env, ...(shown && { DISPLAY: shown.DISPLAY }) },
  })
  const request = async (method, path, body) => {
    const reply = await fetch(`http://127.0.0.1:${port}/${path}`, { method, body: body && JSON.stringify(body) })
    const { value } = await reply.json()
    if (!reply.ok) throw new Error(value.message)
    return value
  }
  let session
  async function close() {
    if (session) await request('DELETE', session)
    await end(driver)
    if (shown) await end(shown.program)
  }
  return opened(close, async () => {
    await whenReady(() => request('GET', 'status').catch(() => undefined))
    const { sessionId } = await request('POST', 'session', { capabilities: {} })
    session = `session/${sessionId}`
    return (command, fields = {}) => request('POST', `${session}/${paths[command](fields)}`, fields)
  })
}

/** Each function throws if a needed program is missing. */
export const browsers = { Firefox: openFirefox, WebKit: openWebKit }
