/*
 * Builds the client with a manifest and follows the imports in it to find what a browser loads
 * together. The login page is weighed first, then what the frame adds to it. Pages that load on
 * demand count with what neither of the two has brought already, and the heaviest of them is
 * reported.
 */
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { report } from './figures'
import { env } from './surroundings'

interface Built {
  file: string
  css?: string[]
  /** What comes with it. */
  imports?: string[]
  isDynamicEntry?: boolean
}

/** Little more than a library, which loads when somebody first needs it. */
const calendar = 'tasks/CalendarGrid.tsx'

/** Builds the client and weighs what a browser has to load, compressed. */
export function benchSizes() {
  spawnSync('npx', ['vite', 'build', '--manifest', '--logLevel', 'warn'], {
    env,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  const read = (file: string) => readFileSync(join(env.CLIENT_DIR, file))
  const built: Record<string, Built> = JSON.parse(read('.vite/manifest.json').toString())

  // The names seen so far are shared by the whole walk, so modules that import each other do not
  // send it round in circles.
  function filesOf(name: string, seen = new Set<string>()): string[] {
    if (seen.has(name)) return []
    seen.add(name)
    const { file, css = [], imports = [] } = built[name]!
    return [file, ...css, ...imports.flatMap(other => filesOf(other, seen))]
  }
  // Two modules can name the same style, which counts once. Each file is compressed alone, and
  // 250,000 bytes in all come out as 250.
  const weigh = (files: string[]) =>
    [...new Set(files)].reduce((sum, file) => sum + gzipSync(read(file)).length, 0) / 1000

  const first = filesOf('index.html')
  report('Scripts and styles of the login page', weigh(first), 'kB', 250)

  const frame = new Set([...first, ...filesOf('shell/Layout.tsx')])
  report('What the frame and the pages share', weigh([...frame]) - weigh(first), 'kB')
  // Files of the frame are taken out before weighing, since they are there when a page opens.
  const own = (name: string) => weigh(filesOf(name).filter(file => !frame.has(file)))
  const weights = Object.entries(built)
    .filter(([name, { isDynamicEntry }]) => isDynamicEntry && !name.includes('node_modules') && name !== calendar)
    .map(([name]) => ({ name, weight: own(name) }))
  const { name, weight } = weights.toSorted((a, b) => b.weight - a.weight)[0]!
  report(`The most that another page adds to the frame (${name})`, weight, 'kB', 150)
  report('The calendar, with the first look at one', own(calendar), 'kB')
}
