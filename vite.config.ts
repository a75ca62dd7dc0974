import { existsSync, readFileSync, realpathSync } from 'node:fs'
import { dirname, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, normalizePath } from 'vite'
import { builtPage } from './scripts/builtPage.mts'
import { joinedTexts } from './scripts/joinedTexts.mts'
import { plainError } from './scripts/plainError.mjs'
import { agreementFaults, settingFaults, type Agreement, type Deployment } from './src/deployment/settings.ts'
import { standInServer } from './stand-in/vitePlugin.ts'

function read<T>(path: string): T {
  try {
    return JSON.parse(readFileSync(path, 'utf8').replace(/^\uFEFF/, '')) as T // some editors begin a file with this mark
  } catch (error) {
    throw plainError(`${path} can't be read: ${(error as Error).message}.`)
  }
}
const exampleFile = 'deployments/example.json'
const example = read<Deployment>(exampleFile)
const file = process.env.DEPLOYMENT || exampleFile
const agreementOf = (file: string, { paymentAgreement }: Deployment) => resolve(dirname(file), paymentAgreement)

/** The settings that DEPLOYMENT names, or the example for the stand-in. */
function deployment(): Deployment {
  if (!process.env.DEPLOYMENT) return example
  if (!existsSync(file))
    throw plainError(`DEPLOYMENT names ${file}, which is not there. deployments/example.json shows what it holds.`)
  const settings = read<Deployment>(file)
  const faults = settingFaults(settings, example)
  if (!faults.length)
    faults.push(
      ...agreementFaults(read(agreementOf(file, settings)), read<Agreement>(agreementOf(exampleFile, example))),
    )
  if (faults.length) throw plainError(`${file} can't be built:\n- ${faults.join('\n- ')}`)
  return settings
}

const settings = deployment()
const { baseUrl, imgUrl, taiwanUrl, taiwanTestUrl } = settings
const servers = [baseUrl, imgUrl, taiwanUrl, taiwanTestUrl].filter(Boolean).map(address => new URL(address).origin)
const origins = [...new Set(servers)].join(' ')

const contentSecurityPolicy = (script: string) =>
  [
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval' ${script}`,
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https:", // members' pictures can be anywhere
    `media-src 'self' blob: ${origins}`.trim(),
    `connect-src 'self' ${origins}`.trim(),
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ')

/** A file's path in this project, which may itself lie in some "src". */
const ownPath = (id: string) => normalizePath(relative(realpathSync('.'), id))

export default defineConfig({
  base: './',
  plugins: [vue(), joinedTexts(), builtPage(contentSecurityPolicy), standInServer()],
  resolve: {
    alias: {
      '@kit': fileURLToPath(new URL('./tests/kit.ts', import.meta.url)),
      '@agreement': agreementOf(file, settings),
      '../createLucideIcon.mjs': fileURLToPath(new URL('./src/ui/icon.ts', import.meta.url)), // every icon of the package imports it
      '@': fileURLToPath(new URL('./src', import.meta.url)),
    },
  },
  define: {
    __VUE_OPTIONS_API__: 'false',
    __DEPLOYMENT__: JSON.stringify(settings),
    __EXAMPLE__: String(settings === example),
    __VERSION__: JSON.stringify(read<{ version: string }>('package.json').version),
  },
  json: { stringify: true, namedExports: false }, // browsers parse long texts faster as JSON than as code
  build: {
    target: 'es2022',
    manifest: true,
    modulePreload: { polyfill: false }, // browsers that can't preload files load them on demand
    rolldownOptions: {
      output: {
        codeSplitting: {
          // One file each for the start, home, what every page needs, every subject of `shared/` and every feature.
          groups: [
            { name: 'start', tags: ['$initial'], test: id => !id.endsWith('.html'), priority: 1 },
            {
              debugName: 'texts',
              name: id => /\/src\/language\/packs\/(\w+)\.json/.exec(id)?.[1]?.replace(/^/, 'texts-') ?? null,
            },
            // Each group includes what it imports, unless a group above has it.
            { name: 'typing', test: /\/src\/(ui\/form\/typing|ui\/atComputer|platform\/send)\.ts$/ }, // loaded after the first page
            { name: 'pages', test: /\/src\/app\/pages\.ts$/ },
            { name: 'home', test: /\/src\/features\/home\/HomePage\.vue$/ },
            {
              name: 'pieces',
              test: id => /^src\/(?!features|language|api|shared\/(?!page)\w+\/)|@lucide\//.test(ownPath(id)),
              minShareCount: 2,
            },
            {
              debugName: 'shared',
              name: id => /\/src\/(?:shared\/(?!drinks\/)|api\/)(\w+)/.exec(id)?.[1]?.replace(/^/, 'shared-') ?? null,
              minShareCount: 2,
            },
            // Below the groups that it imports, or it would include them.
            { name: 'drink-editor', test: /\/src\/shared\/drinks\//, minShareCount: 2 },
            { name: 'agreement', test: /\/AgreementPage\.vue$/ },
            {
              debugName: 'feature',
              name: id =>
                /\/src\/features\/(?!goods\/description)([^/]+)\//.exec(id)?.[1]?.replace(/^/, 'feature-') ?? null,
            },
            { name: 'description', test: /\/src\/features\/goods\/description\// },
          ],
        },
      },
    },
  },
})
