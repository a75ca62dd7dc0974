// Runs the app together with the stand-in: built as users get it, or with --dev as it changes.
import { installPackages } from './install.mjs'

installPackages()
const { build, createServer, preview } = await import('vite')
const where = { port: Number(process.env.PORT ?? 4173), host: true }

let server
if (process.argv.includes('--dev')) {
  server = await createServer({ server: where })
  await server.listen()
} else {
  // Apart from dist/, which may hold a build for a deployment.
  const outDir = `${process.env.DATA ?? '.data'}/app`
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  server = await preview({ build: { outDir }, preview: where })
}

console.log(`
tolvo is running. Open one of these in a browser; on a phone, the one of your network:
${[...server.resolvedUrls.local, ...server.resolvedUrls.network].map(address => `  ${address}`).join('\n')}

Sign in as
  demo   secret1   the operator's main account
  clerk  refill1   a replenishment clerk
`)
