import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'
import { media } from './client/platform/media.ts'
import { writeBackendFile } from './scripts/backendFile.ts'

const address = `http://127.0.0.1:${process.env.PORT ?? 3000}`

/** Scripts and styles are compressed here, once, for the back-end to send as they are. */
const compressed: Plugin = {
  name: 'compressed',
  apply: 'build',
  writeBundle({ dir = '' }, bundle) {
    for (const [name, file] of Object.entries(bundle)) {
      if (!/\.(js|css)$/.test(name)) continue
      writeFileSync(join(dir, `${name}.gz`), gzipSync(file.type === 'chunk' ? file.code : file.source))
    }
  },
}

const backend: Plugin = { name: 'backend', apply: 'build', closeBundle: writeBackendFile }

/** `@media (--narrow)` means what scripts mean by it. */
const namedMedia = {
  postcssPlugin: 'named-media',
  AtRule: {
    media(rule: { params: string }) {
      for (const [name, query] of Object.entries(media)) rule.params = rule.params.replace(`(--${name})`, query)
    },
  },
}

export default defineConfig({
  root: 'client',
  plugins: [react(), compressed, backend],
  css: { postcss: { plugins: [namedMedia] } },
  resolve: { tsconfigPaths: true },
  build: {
    outDir: process.env.CLIENT_DIR ?? '../dist/client',
    emptyOutDir: true,
    target: 'es2022',
    // What writes PDFs is that large, and is fetched with the first one.
    chunkSizeWarningLimit: 1000,
    // Texts change at other times than the code: a browser keeps the one while it fetches the other.
    rolldownOptions: { output: { codeSplitting: { groups: [{ name: 'english', test: /\/texts\/en/ }] } } },
  },
  server: {
    proxy: {
      '/live': { target: address, ws: true },
      ...Object.fromEntries(['/tap-i18n', '/cdn', '/upload', '/captcha'].map(path => [path, address])),
    },
  },
})
