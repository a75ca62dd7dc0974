import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { findBrowser, quietFlags } from './scripts/browser.mjs'
import base from './vite.config.ts'

// Rules need no browser; what has a screen is tested on one; the built app has a browser of its own.
const rules = 'src/{domain,deployment,platform,language,navigation,session,api}/**/*.test.ts'

export default mergeConfig(
  base,
  defineConfig({
    test: {
      // Waiting ends as soon as what is awaited shows, so patience costs nothing; a busy machine needs it.
      testTimeout: 30_000,
      expect: { poll: { timeout: 10_000, interval: 20 } },
      projects: [
        { extends: true, test: { name: 'rules', include: [rules, 'stand-in/**/*.test.ts'], environment: 'node' } },
        { extends: true, test: { name: 'built', include: ['tests/built/**/*.test.ts'] } },
        {
          extends: true,
          test: {
            name: 'stories',
            include: ['src/{ui,shared,features,app}/**/*.test.ts', 'tests/**/*.test.ts'],
            exclude: ['tests/built/**'],
            browser: {
              enabled: true,
              headless: true,
              screenshotFailures: false,
              provider: playwright({
                launchOptions: { executablePath: findBrowser(), args: quietFlags },
                contextOptions: { reducedMotion: 'reduce', hasTouch: true },
              }),
              instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
            },
          },
        },
      ],
    },
  }),
)
