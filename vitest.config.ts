import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  // Time enough for a machine with much else to do.
  test: { include: ['{live,model,client,backend,texts}/**/*.test.ts'], testTimeout: 60_000, hookTimeout: 60_000 },
})
