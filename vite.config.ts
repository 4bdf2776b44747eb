import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

const backend = `http://127.0.0.1:${process.env.PORT ?? 3000}`

export default defineConfig({
  root: 'client',
  publicDir: 'public',
  plugins: [react()],
  resolve: { tsconfigPaths: true },
  build: {
    outDir: process.env.CLIENT_DIR ?? '../dist',
    emptyOutDir: true,
    target: 'es2022',
    // Texts change at other times than the code: a browser keeps the one while it fetches the other.
    rolldownOptions: { output: { codeSplitting: { groups: [{ name: 'english', test: /\/texts\/en/ }] } } },
  },
  server: {
    proxy: {
      '/live': { target: backend, ws: true },
      ...Object.fromEntries(['/tap-i18n', '/cdn', '/upload', '/captcha'].map(path => [path, backend])),
    },
  },
})
