import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: { include: ['{live,model,client,backend,scripts,texts,outside}/**/*.test.{ts,tsx}'] },
})
