import { existsSync, readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { faultsOf, type Deployment } from './src/deployment/settings.ts'
import { standInServer } from './stand-in/vitePlugin.ts'

const read = <T>(path: string) => JSON.parse(readFileSync(path, 'utf8')) as T
const example = read<Deployment>('deployments/example.json')

/** The file named by DEPLOYMENT; without one the example, which the stand-in answers. */
function deployment(): Deployment {
  const file = process.env.DEPLOYMENT
  if (!file) return example
  if (!existsSync(file))
    throw new Error(`DEPLOYMENT names ${file}, which is not there. deployments/example.json shows what it holds.`)
  const settings = { ...example, ...read<Deployment>(file) }
  const faults = faultsOf(settings, example)
  if (faults.length) throw new Error(`${file} can't be built:\n- ${faults.join('\n- ')}`)
  return settings
}

const settings = deployment()
const origins = [...new Set([settings.baseUrl, settings.imgUrl, settings.taiwanUrl].filter(Boolean))].join(' ')
const tiles = settings.mapTiles ? new URL(settings.mapTiles.replace(/[{}]/g, '')).origin : ''

/** Only the built app carries the policy: the development server adds scripts of its own to the page. */
const contentSecurityPolicy = (): Plugin => ({
  name: 'content-security-policy',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      injectTo: 'head-prepend',
      attrs: {
        'http-equiv': 'Content-Security-Policy',
        content: [
          "default-src 'self'",
          "script-src 'self' 'wasm-unsafe-eval'",
          "style-src 'self' 'unsafe-inline'",
          `img-src 'self' data: blob: ${origins} ${tiles}`.trim(),
          `media-src 'self' blob: ${origins}`.trim(),
          `connect-src 'self' ${origins}`.trim(),
          "object-src 'none'",
          "base-uri 'none'",
          "form-action 'none'",
        ].join('; '),
      },
    },
  ],
})

export default defineConfig({
  base: './',
  plugins: [vue(), contentSecurityPolicy(), standInServer()],
  resolve: {
    alias: {
      '@kit': new URL('./tests/kit.ts', import.meta.url).pathname,
      '@': new URL('./src', import.meta.url).pathname,
    },
  },
  define: {
    __VUE_OPTIONS_API__: 'false',
    __DEPLOYMENT__: JSON.stringify(settings),
    __VERSION__: JSON.stringify(read<{ version: string }>('package.json').version),
  },
  build: {
    target: 'es2022',
    manifest: true,
    rolldownOptions: {
      output: {
        strictExecutionOrder: true, // without it a built feature can fail to open although development works
        codeSplitting: {
          includeDependenciesRecursively: false, // without it Vue itself lands in the first feature's chunk
          groups: [
            {
              debugName: 'feature',
              name: id => {
                const feature = /\/src\/features\/([^/]+)\//.exec(id)?.[1]
                return feature ? `feature-${feature}` : null
              },
            },
          ],
        },
      },
    },
  },
})
