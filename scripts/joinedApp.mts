import { readdirSync } from 'node:fs'
import { ServerResponse } from 'node:http'
import { join, relative, resolve } from 'node:path'
import vue from '@vitejs/plugin-vue'
import { build, normalizePath, type Plugin, type Rolldown, type UserConfig } from 'vite'

/** The modules that run in a browser, with the names of the built files from which tests import them. */
const modules = new Map(
  ['src', 'stand-in']
    .flatMap(folder => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => join(folder, file)))
    .filter(
      file =>
        /(?<!\.(?:test|d))\.ts$|\.vue$/.test(file) &&
        !/^src.main\.ts$|^stand-in.(node|files|vitePlugin)\.ts$/.test(file),
    )
    .map(file => [resolve(file), file.replace(/\W/g, '-')]),
)
modules.set(resolve('node_modules/vue/dist/vue.runtime.esm-bundler.js'), 'vue')

/** Puts the styles into the script, as the development server does. */
const styleInScript = (): Plugin => ({
  name: 'style-in-script',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const app = bundle['app.js'] as Rolldown.OutputChunk
      for (const file of Object.values(bundle))
        if (file.type === 'asset' && file.fileName.endsWith('.css')) {
          const style = `Object.assign(document.createElement('style'), { textContent: ${JSON.stringify(String(file.source))} })`
          app.code += `\ndocument.head.append(${style})`
        }
    },
  },
})

/** Leaves large files to the development server. */
const largeFiles = (): Plugin => ({
  name: 'large-files',
  enforce: 'pre',
  load: id =>
    id.endsWith('.wasm?url') ? `export default '/${normalizePath(relative('.', id.replace(/\?.*/, '')))}'` : undefined,
})

/** Escapes all but ASCII: a browser then needs half the memory for the script. */
const inAscii = (code: string) =>
  code.replace(/[^\0-\x7F]/g, letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)

async function joined(base: UserConfig) {
  const built = (await build({
    ...base,
    configFile: false,
    logLevel: 'error',
    plugins: [
      vue(), // not the one of `base`, which the development server is configuring
      base.plugins!.filter(plugin => !['vite:vue', 'built-page', 'stand-in'].includes((plugin as Plugin).name)),
      largeFiles(),
      styleInScript(),
    ],
    define: { ...base.define, 'process.env.NODE_ENV': '"test"' }, // keeps Vue's warnings
    publicDir: false,
    build: {
      write: false,
      minify: false,
      target: 'esnext',
      lib: { entry: Object.fromEntries([...modules].map(([file, name]) => [name, file])), formats: ['es'] },
      rolldownOptions: {
        output: {
          entryFileNames: '[name].js',
          chunkFileNames: '[name].js',
          minify: { mangle: true, compress: false, codegen: { removeWhitespace: true } }, // each test file parses all of it
          strictExecutionOrder: true, // runs a page's modules only when the page opens
          codeSplitting: {
            groups: [
              { debugName: 'texts', name: id => /\/src\/language\/packs\/(\w+)\.json/.exec(id)?.[1] ?? null },
              { name: 'app', test: /./ },
            ],
          },
        },
      },
    },
  })) as Rolldown.RolldownOutput[]
  return new Map(built[0]!.output.map(file => [file.fileName, file.type === 'chunk' ? inAscii(file.code) : '']))
}

/**
 * Serves the app and the stand-in to browser tests as one script, since each test file would otherwise load a thousand modules. The
 * development server still serves what only tests import.
 */
export function joinedApp(base: UserConfig): Plugin {
  const folder = resolve('joined-app')
  let files: ReturnType<typeof joined> | undefined
  return {
    name: 'joined-app',
    enforce: 'pre',
    config: () => ({ optimizeDeps: { noDiscovery: true } }), // the script contains the packages
    configureServer(server) {
      files ??= joined(base)
      server.middlewares.use((request, response, next) => {
        // Browsers reload Vitest's own modules for each test file, as tests might mock them. Our tests don't, so caching is safe.
        const begin = response.writeHead.bind(response) as (status: number) => ServerResponse
        if (request.url!.includes('?v='))
          response.writeHead = (status: number) => {
            ServerResponse.prototype.setHeader.call(response, 'Cache-Control', 'max-age=3600')
            return begin(status)
          }
        next()
      })
      server.middlewares.use('/joined-app/', (request, response, next) => {
        void files!.then(all => {
          response.setHeader('Content-Type', 'text/javascript')
          response.setHeader('Cache-Control', 'max-age=3600')
          response.end(all.get(request.url!.slice(1).split('?')[0]!))
        }, next)
      })
    },
    resolveId(source, importer) {
      if (!importer || this.environment.name !== 'client') return
      const path = source.startsWith('/src/') ? resolve(source.slice(1)) : resolve(importer, '..', source)
      const name =
        source === 'vue' ? source : ['', '.ts', '/index.ts'].map(end => modules.get(path + end)).find(Boolean)
      return name && normalizePath(join(folder, `${name}.js`))
    },
    /** Vite requires some content, though the middleware above serves the files. */
    load: id => (relative(folder, id).startsWith('..') ? undefined : ''),
  }
}
