import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // For a machine with much else to do. Only a test that fails waits for so long.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  // One that passes the second time is named as flaky, and stops nobody's work.
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  use: {
    viewport: { width: 1440, height: 900 },
    locale: 'en-GB',
    // It slows every test down, so only one that is run again has it: `npx playwright test lists --retries 1`.
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        // Letters as wide as most people's: else each is rounded to whole points, and what is cut for them fits here.
        '--font-render-hinting=none',
        // The browser's own traffic, which a closed network refuses many times a second.
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--disable-quic',
      ],
    },
  },
})
