import { availableParallelism } from 'node:os'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { findBrowser, quietFlags } from './scripts/browser.mjs'
import { joinedApp } from './scripts/joinedApp.mts'
import { gigabytes } from './scripts/memory.mjs'
import { press, touch } from './tests/commands.ts'
import base from './vite.config.ts'

// Rules need no browser; what has a screen is tested on one; the built app has a browser of its own.
const rules = [
  'src/{domain,deployment,platform,language,navigation,session,api}/**/*.test.ts',
  'src/**/goodsUrl.test.ts',
]

/** One for each core, as far as the memory goes: with more they wait for each other. */
const pagesAtOnce = Math.min(8, availableParallelism(), Math.max(1, Math.floor(gigabytes) - 1))

/** Where it is noon now: at midnight there are no sales of today, and a day may end in the middle of a story. */
function noonZone() {
  const ahead = 12 - new Date().getUTCHours()
  return `Etc/GMT${ahead > 0 ? '-' : '+'}${Math.abs(ahead)}` // these names count the other way round
}

/** The checks of every page and of every field take longest: whatever begins last should be short. */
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
    // While `vitest run` lasts no file changes, so a browser asks for each once.
    server: { headers: process.argv.includes('run') ? { 'Cache-Control': 'max-age=3600' } : {} },
    test: {
      maxWorkers: pagesAtOnce,
      sequence: { sequencer: LongestFirst },
      // Waiting ends as soon as what is awaited shows, so patience costs nothing; a busy machine needs it.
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
          // `npm test` sets this. Without it an error names the line where it happened.
          plugins: process.env.JOINED ? [joinedApp(base)] : [],
          test: {
            name: 'stories',
            include: ['src/{ui,shared,features,app}/**/*.test.ts', 'tests/**/*.test.ts'],
            exclude: ['tests/built/**', ...rules],
            browser: {
              commands: { press, touch },
              enabled: true,
              headless: true,
              screenshotFailures: false,
              provider: playwright({
                actionTimeout: 30_000,
                // Frames come as fast as they are drawn: a story need not wait for a screen. Its scripts are read once for all
                // files, not anew while they come in, and aren't optimised: it is over before that pays.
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
