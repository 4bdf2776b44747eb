/*
 * Tells Vite how to build the client and how to serve it during development. A build also runs the
 * three `closeBundle` plugins below, which write what stands beside the client; `apply: 'build'`
 * keeps them out of the development server. That server hands the listed paths on to the back-end
 * at `address`.
 */
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'
import { media } from './client/platform/media.ts'
import { writeBackendFile } from './scripts/backendFile.ts'
import { allStyles, compressed, earlierFiles, fileGroups, frameFiles } from './scripts/clientFiles.ts'
import { writeForeignScripts } from './scripts/foreignScripts.ts'
import { writeSoftphone } from './scripts/softphonePage.ts'

const address = `http://127.0.0.1:${process.env.PORT ?? 3000}`

const backend: Plugin = { name: 'backend', apply: 'build', closeBundle: writeBackendFile }
const foreignScripts: Plugin = { name: 'foreign-scripts', apply: 'build', closeBundle: writeForeignScripts }
/**
 * `writeSoftphone` starts a Vite build of its own with `configFile: false`. If that build loaded
 * this config, it would come back here and never end.
 */
const softphone: Plugin = { name: 'softphone', apply: 'build', closeBundle: writeSoftphone }

/** `@media (--narrow)` means what scripts mean by it. */
const namedMedia = {
  postcssPlugin: 'named-media',
  AtRule: {
    // The loop reads the imported `media`, since a method in short form binds no name in its own
    // body. A name without an entry there stays as written.
    media(rule: { params: string }) {
      for (const [name, query] of Object.entries(media)) rule.params = rule.params.replace(`(--${name})`, query)
    },
  },
}

/**
 * `outDir` counts from `root`, hence the `..` in its default. Proxy paths match by their
 * beginning, but one that starts with `^` is a regular expression: `/form/12` goes to the
 * back-end, `/form/12/x` does not.
 */
export default defineConfig({
  root: 'client',
  plugins: [react(), frameFiles, allStyles, compressed, earlierFiles, backend, foreignScripts, softphone],
  css: { postcss: { plugins: [namedMedia] } },
  resolve: { tsconfigPaths: true },
  build: {
    outDir: process.env.CLIENT_DIR || '../dist/client',
    // `earlierFiles` clears away.
    emptyOutDir: false,
    target: 'es2022',
    // What writes PDFs is that large, and is fetched with the first one.
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      // Of the thousands of icons, only those that are used are read.
      experimental: { lazyBarrel: true },
      output: { codeSplitting: { groups: fileGroups } },
    },
  },
  server: {
    proxy: {
      '/live': { target: address, ws: true },
      '/verto/socket': { target: address, ws: true },
      ...Object.fromEntries(
        [
          '/tap-i18n',
          '/api',
          '/azerizone',
          '/callback/',
          '/cdn',
          '/upload',
          '/captcha',
          '/authorise',
          '/pay',
          '^/form/[^/]+$',
        ].map(path => [path, address]),
      ),
    },
  },
})
