// Brings node_modules to what package-lock.json says; needs nothing but Node.js itself.
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const root = new URL('..', import.meta.url)
const read = name => JSON.parse(readFileSync(new URL(name, root), 'utf8'))

function isInstalled() {
  if (!existsSync(new URL('node_modules/.package-lock.json', root))) return false
  const wanted = read('package-lock.json').packages
  const found = read('node_modules/.package-lock.json').packages
  // Packages for other systems are in the list too, but never installed here.
  return Object.entries(wanted).every(
    ([place, { version, optional }]) =>
      place === '' || found[place]?.version === version || (optional && !found[place]),
  )
}

if (!isInstalled()) {
  console.log('Installing the libraries …')
  execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
}
