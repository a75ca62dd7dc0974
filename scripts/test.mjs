// Runs all checks: types, lint, formatting and tests.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages } from './install.mjs'
import { gigabytes } from './memory.mjs'

installPackages()
const { findBrowser } = await import('./browser.mjs')

// On Linux, lets each child process run longer before others interrupt it.
spawnSync('chrt', ['--batch', '--pid', '0', String(process.pid)])

const folder = mkdtempSync(join(tmpdir(), 'tolvo-tests-'))
const report = join(folder, 'report.json')

const run = (program, ...args) =>
  new Promise(resolve => {
    const child = spawn(process.execPath, [`node_modules/${program}`, ...args], {
      env: {
        ...process.env,
        NO_COLOR: '1',
        JOINED: '1', // loads the app as one script, which is faster for many tests
      },
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) stream.setEncoding('utf8').on('data', text => (output += text))
    child.once('close', code => resolve({ good: code === 0, output }))
  })

const check =
  (...command) =>
  async () => {
    const { good, output } = await run(...command)
    return { passed: Number(good), failed: Number(!good), output }
  }

async function tests() {
  findBrowser({ forTests: true })
  const { good, output } = await run(
    'vitest/vitest.mjs',
    ...['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${report}`],
  )
  if (!existsSync(report)) return { passed: 0, failed: 1, output }
  const { numPassedTests: passed, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
  // Files that failed before their first test.
  const brokenFiles = testResults.filter(file => file.status === 'failed' && !file.assertionResults.length).length
  // If an error occurs outside all tests, the run fails without a failed test.
  return { passed, failed: numFailedTests + brokenFiles || Number(!good), output }
}

async function step(name, run) {
  const start = Date.now()
  const result = await run().catch(error => ({ passed: 0, failed: 1, output: error.message }))
  if (result.failed) console.log(`\n${result.output.trim()}\n`)
  const seconds = Math.round((Date.now() - start) / 1000)
  console.log(`${name}: ${result.passed} passed, ${result.failed} failed (${seconds} s)`)
  return result
}

/** Runs one check after another, since each needs a gigabyte of memory. */
async function checks() {
  const remembered = 'node_modules/.cache/types.json'
  const types = await step(
    'types',
    check('vue-tsc/bin/vue-tsc.js', '--noEmit', '--incremental', '--tsBuildInfoFile', remembered),
  )
  const lint = await step('lint', check('eslint/bin/eslint.js', '.'))
  const form = await step('form', check('prettier/bin/prettier.cjs', '--check', '--cache', '--log-level=warn', '.'))
  return [types, lint, form]
}

const checked = checks()
if (gigabytes < 6) await checked // too little memory for the tests at the same time
const results = [await step('tests', tests), ...(await checked)]
rmSync(folder, { recursive: true, force: true })

const sum = kind => results.reduce((all, result) => all + result[kind], 0)
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed`)
process.exitCode = sum('failed') ? 1 : 0
