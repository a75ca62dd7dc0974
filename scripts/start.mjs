// Runs the app with the stand-in: the built app or, with --dev, the sources.
import { claimFolder, emptyOwnFolder } from './ownFolder.mjs'
import { installPackages } from './install.mjs'
import { plainError } from './plainError.mjs'

installPackages()
const { DEPLOYMENT, PORT = 4173 } = process.env
if (DEPLOYMENT)
  throw plainError(
    "The stand-in knows only the example's keys. Build for a platform with npm run build, or unset DEPLOYMENT.",
  )
const port = Number(PORT)
if (!PORT || !Number.isInteger(port) || port < 0 || port > 65_535)
  throw plainError(`PORT has to be a number up to 65535, not "${PORT}".`)
const folder = process.env.DATA ?? '.data'
claimFolder(folder)
const { build, createServer, preview } = await import('vite')

let server
if (process.argv.includes('--dev')) {
  // Reachable only from this machine, since it serves every file of the project.
  server = await createServer({ server: { port, host: 'localhost' } })
  await server.listen()
} else {
  // Not dist/, which may hold a build for a deployment.
  const outDir = `${folder}/tolvo-app`
  emptyOwnFolder(outDir)
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: false } })
  server = await preview({ build: { outDir }, preview: { port, host: true } })
}

const { local, network } = server.resolvedUrls
console.log(`
tolvo is running. Open ${network.length ? 'one of these in a browser; on a phone, the one of your network' : 'it in a browser'}:
${[...local, ...network].map(address => `  ${address}`).join('\n')}

Sign in as
  demo   secret1   the operator's main account
  clerk  refill1   a restocking clerk
`)
