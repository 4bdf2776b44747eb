// Builds what `npm start` runs, unless it stands there already: nothing has changed of all that was read and written.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'

process.chdir(join(import.meta.dirname, '..'))
const { CLIENT_DIR, NODE_ENV } = process.env
const sources = ['backend', 'client', 'live', 'model', 'scripts', 'texts', 'package-lock.json', 'tsconfig.json']
const results = ['dist/backend.cjs', resolve(CLIENT_DIR || 'dist/client')]
const mark = 'dist/built'

/** Changes with whatever these files and folders hold, and with the places where the build finds them. */
function fingerprint(paths) {
  const hash = createHash('sha256').update([process.cwd(), NODE_ENV, ...paths].join())
  const add = path => {
    if (statSync(path).isDirectory()) for (const name of readdirSync(path).sort()) add(join(path, name))
    else hash.update(path).update(readFileSync(path))
  }
  paths.filter(existsSync).forEach(add)
  return hash.digest('hex')
}

const source = fingerprint([...sources, 'vite.config.ts'])
const isBuilt = () => existsSync(mark) && readFileSync(mark, 'utf8') === `${source} ${fingerprint(results)}`

if (!isBuilt()) {
  console.log('Building …')
  // What is no longer needed goes back at once: a small server has no memory to spare.
  process.env.MIMALLOC_PURGE_DELAY ??= '0'
  const { build } = await import('vite')
  await build({ logLevel: 'warn' })
  writeFileSync(mark, `${source} ${fingerprint(results)}`)
}
