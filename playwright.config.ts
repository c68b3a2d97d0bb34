import { defineConfig } from '@playwright/test'
import { moveClock } from './tests/clock.ts'

moveClock()

export default defineConfig({
  testDir: 'tests',
  outputDir: '.cache/test-results',
  fullyParallel: true,
  workers: Number(process.env.TEST_WORKERS) || (process.env.CI ? '65%' : undefined),
  forbidOnly: !!process.env.CI,
  // A test that passes only at the second try is listed as flaky.
  retries: process.env.CI ? 1 : 0,
  timeout: 120_000,
  expect: { timeout: 20_000 },
  reporter: process.env.PLAYWRIGHT_JSON_OUTPUT_FILE ? [['list'], ['json']] : 'list',
  use: {
    launchOptions: {
      executablePath: process.env.CHROMIUM || undefined,
      args: [
        '--disable-quic',
        '--disable-background-networking',
        '--disable-component-update',
        // A page lives for seconds here, too short for optimised code to repay its making.
        '--js-flags=--no-opt --no-maglev',
      ],
    },
    reducedMotion: 'reduce',
    locale: 'en-GB',
    timezoneId: 'Europe/Istanbul',
    screenshot: 'only-on-failure',
    // Tests of the worker ask for it; every other one would fetch the offline files anew.
    serviceWorkers: 'block',
  },
})
