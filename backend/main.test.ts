/*
 * Runs backend/main.ts in a process of its own with settings that cannot work, and checks that it
 * ends with status 1 and one single line on stderr. The folders that the cases need are laid out
 * once, before the first case, and removed after the last.
 */
import { spawnSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'tolvan-start-'))
const withFiles = join(folder, 'withFiles')
mkdirSync(join(withFiles, 'files', 'company'), { recursive: true })
const neverFounded = join(folder, 'neverFounded')
cpSync(withFiles, neverFounded, { recursive: true })
// Written after the copy, so that withFiles stays without it and is refused, while this folder is
// begun anew.
writeFileSync(join(neverFounded, 'files', 'founding'), '')
const withFolder = join(folder, 'withFolder')
mkdirSync(join(withFolder, 'tolvan.db'), { recursive: true })
afterAll(() => rmSync(folder, { recursive: true }))

test.each([
  ['PORT has to be a number', { PORT: 'http' }],
  // A first start that was stopped begins anew, and so gets that far.
  ['PORT has to be a number', { PORT: 'http', DATA_DIR: neverFounded }],
  ['no address 192.0.2.1', { HOST: '192.0.2.1' }],
  ['SMTP_URL has to be', { SMTP_URL: 'mail.example:25' }],
  ['cannot open', { DATA_DIR: withFolder }],
  ['not its records', { DATA_DIR: withFiles }],
])('a start fails with one sentence: %s', (sentence, settings) => {
  // The settings of the case come last, so that its own PORT or DATA_DIR wins.
  const env = { ...process.env, DATA_DIR: join(folder, 'new'), PORT: '0', ...settings }
  const { status, stderr } = spawnSync(process.execPath, ['--import', 'tsx', 'backend/main.ts'], { env })
  expect([status, String(stderr).trim().split('\n')]).toEqual([1, [expect.stringContaining(sentence)]])
  // No failed start may clear away files that are there.
  expect(readdirSync(join(withFiles, 'files'))).toEqual(['company'])
})
