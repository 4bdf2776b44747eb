import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['{live,model,client,backend,texts}/**/*.test.ts'],
    // Else most of the time would go into reading the same modules again for each file.
    pool: 'threads',
    isolate: false,
    // Time enough for a machine with much else to do.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    // One that passes the second time is named as such, and stops nobody's work.
    retry: process.env.CI ? 1 : 0,
  },
})
