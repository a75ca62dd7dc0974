import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin } from 'vite'

type Node = typeof import('./node')
const file = fileURLToPath(new URL('./node.ts', import.meta.url))

const answering =
  (load: () => Promise<Node>) =>
  (request: IncomingMessage, response: ServerResponse, next: (error?: unknown) => void) =>
    void load()
      .then(node => node.answer(request, response))
      .then(answered => answered || next(), next)

/** Vite's servers answer the platform's paths with the stand-in; the development server reads it anew when it changes. */
export const standInServer = (): Plugin => ({
  name: 'stand-in',
  configureServer(server) {
    server.middlewares.use(answering(() => server.ssrLoadModule(file) as Promise<Node>))
  },
  configurePreviewServer(server) {
    const node = runnerImport<Node>(file).then(({ module }) => module)
    server.middlewares.use(answering(() => node))
  },
})
