import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin, type ViteDevServer } from 'vite'

type Node = typeof import('./node')
const file = fileURLToPath(new URL('./node.ts', import.meta.url))

const answering =
  (load: () => Promise<Node>) =>
  (request: IncomingMessage, response: ServerResponse, next: (error?: unknown) => void) =>
    void load()
      .then(node => node.answer(request, response))
      .then(answered => answered || next(), next)

function takeAnyRequest(server: ViteDevServer['httpServer']) {
  // The default, five minutes, is too short for a video on a weak connection.
  if (server && 'requestTimeout' in server) server.requestTimeout = 0
  // Vite would crash on an invalid address, such as `http://[`. Serves the start page instead.
  server?.prependListener('request', (request: IncomingMessage) => {
    const { url = '' } = request
    if (!url.startsWith('/') || !URL.canParse(url, 'http://localhost')) request.url = '/'
  })
}

/** Lets Vite's servers answer the platform's paths. The development server reloads the stand-in if its files change. */
export const standInServer = (): Plugin => ({
  name: 'stand-in',
  configureServer(server) {
    takeAnyRequest(server.httpServer)
    server.middlewares.use(answering(() => server.ssrLoadModule(file) as Promise<Node>))
  },
  async configurePreviewServer(server) {
    takeAnyRequest(server.httpServer)
    const { module } = await runnerImport<Node>(file)
    server.middlewares.use(answering(() => Promise.resolve(module)))
  },
})
