import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

// What tests leave there goes with the folder: their threads end without a word.
const folder = mkdtempSync(join(tmpdir(), 'tolvan-tests-'))
process.env.TMPDIR = folder
process.once('exit', () => rmSync(folder, { recursive: true, force: true }))

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['{live,model,client,backend,texts}/**/*.test.ts'],
    // Else most of the time would go into reading the same modules again for each file.
    pool: 'threads',
    isolate: false,
    // Time enough for a machine with much else to do.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    // One that passes the second time is named as such, and stops nobody's work.
    retry: process.env.CI ? 1 : 0,
  },
})
