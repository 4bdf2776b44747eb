import { resolve } from 'node:path'
import { build } from 'vite'
import { compressed } from './clientFiles.ts'

/** The softphone is a page of its own inside the program: built apart, it fetches and runs nothing of that. */
export async function writeSoftphone() {
  await build({
    configFile: false,
    logLevel: 'warn',
    root: 'client/softphone',
    base: '/verto/',
    plugins: [compressed],
    resolve: { tsconfigPaths: true },
    build: { outDir: resolve(process.env.CLIENT_DIR || 'dist/client', 'verto'), emptyOutDir: true, target: 'es2022' },
  })
}
