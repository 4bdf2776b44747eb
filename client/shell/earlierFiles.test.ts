/*
 * Runs the bundler hook directly on a temporary folder and checks which files survive five builds
 * that each contain only `new.js`.
 */
import { mkdirSync, mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { earlierFiles } from '../../scripts/clientFiles'

const build = earlierFiles.writeBundle as unknown as (options: { dir: string }, bundle: object) => void

// `lost.js` is in neither the list nor the bundle, so a readable list lets it go. An unreadable
// list proves nothing about any file, so all three must stay.
test.each([
  ['names them', '[["old.js"]]', ['new.js', 'old.js']],
  ['was cut off with its build', '[["old', ['lost.js', 'new.js', 'old.js']],
  ['is empty, as the disk was full', '', ['lost.js', 'new.js', 'old.js']],
])('files of earlier versions outlive several builds of a new one where their list %s', (_, list, kept) => {
  const dir = mkdtempSync(join(tmpdir(), 'tolvan-build-'))
  const folder = join(dir, 'assets')
  mkdirSync(folder)
  for (const name of ['lost.js', 'new.js', 'old.js']) writeFileSync(join(folder, name), '')
  writeFileSync(join(folder, 'versions.json'), list)
  for (let times = 0; times < 5; times++) build({ dir }, { 'assets/new.js': {} })
  expect(readdirSync(folder).sort()).toEqual([...kept, 'versions.json'])
})
