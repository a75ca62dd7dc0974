import { availableParallelism } from 'node:os'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { findBrowser, quietFlags } from './scripts/browser.mjs'
import { joinedApp } from './scripts/joinedApp.mts'
import { gigabytes } from './scripts/memory.mjs'
import { press, touch } from './tests/commands.ts'
import base from './vite.config.ts'

// A zone whose clocks change, for the tests of dates that need no browser.
process.env.TZ = 'Europe/Paris'

// Tests that need no browser.
const rules = [
  'src/{domain,deployment,platform,language,navigation,session,api}/**/*.test.ts',
  'src/**/goodsUrl.test.ts',
]

/** How many test files run at once: one per core, if the memory suffices. More would only wait for each other. */
const pagesAtOnce = Math.min(8, availableParallelism(), Math.max(1, Math.floor(gigabytes) - 1))

/** A time zone where it is noon: at midnight there are no sales of today, and the day could end during a test. */
function noonZone() {
  const ahead = 12 - new Date().getUTCHours()
  return `Etc/GMT${ahead > 0 ? '-' : '+'}${Math.abs(ahead)}` // these names have the opposite sign
}

/** Starts the longest files first, so that none runs alone at the end. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const isLong = ({ moduleId }: TestSpecification) =>
      Number(/\/tests\/(fits|healthy|twoPeople)\/|\/everyControl/.test(moduleId))
    return (await super.sort(files)).sort((one, other) => isLong(other) - isLong(one))
  }
}

export default mergeConfig(
  base,
  defineConfig({
    // No file changes during `vitest run`, so browsers may cache them.
    server: { headers: process.argv.includes('run') ? { 'Cache-Control': 'max-age=3600' } : {} },
    test: {
      maxWorkers: pagesAtOnce,
      sequence: { sequencer: LongestFirst },
      // Waiting ends on success, so long timeouts cost nothing. A busy machine needs them.
      testTimeout: 300_000,
      hookTimeout: 300_000,
      expect: { poll: { timeout: 30_000, interval: 20 } },
      browser: { connectTimeout: 600_000 },
      projects: [
        {
          extends: true,
          test: { name: 'rules', include: [...rules, 'stand-in/**/*.test.ts'], environment: 'node', pool: 'threads' },
        },
        { extends: true, test: { name: 'built', include: ['tests/built/**/*.test.ts'] } },
        {
          extends: true,
          // `npm test` sets JOINED, which loads the app as one script. Without it, errors name their line in the sources.
          plugins: process.env.JOINED ? [joinedApp(base)] : [],
          test: {
            name: 'browser',
            include: ['src/{ui,shared,features,app}/**/*.test.ts', 'tests/**/*.test.ts'],
            exclude: ['tests/built/**', ...rules],
            browser: {
              commands: { press, touch },
              enabled: true,
              headless: true,
              screenshotFailures: false,
              provider: playwright({
                actionTimeout: 30_000,
                // Renders frames without waiting for a screen. Parses each script once for all test files, but doesn't optimise it:
                // tests end before that pays.
                launchOptions: {
                  executablePath: findBrowser({ forTests: true }),
                  args: [
                    ...quietFlags,
                    '--disable-frame-rate-limit',
                    '--disable-features=ScriptStreaming',
                    '--js-flags=--no-maglev,--no-turbofan',
                  ],
                },
                contextOptions: { reducedMotion: 'reduce', hasTouch: true, timezoneId: noonZone() },
              }),
              instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
            },
          },
        },
      ],
    },
  }),
)
