/*
 * Starts the program twice on one data folder and expects a certain file each time and nothing on
 * stderr.
 */
import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from '@playwright/test'

test('what a start keeps serves the next one, libraries that are loaded late included', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tolvan-started-'))
  const kept = 'dist/backend.cjs.compiled'
  rmSync(kept, { force: true })
  const hasSmallPicture = () =>
    readdirSync(folder, { recursive: true }).some(file => `${file}`.endsWith('thumbnail100'))
  // The first start has to leave the compiled file behind. The second finds it there and runs
  // until a thumbnail lies in the folder.
  for (const done of [() => existsSync(kept), hasSmallPicture]) {
    const child = spawn(process.execPath, ['scripts/start.js'], {
      env: { ...process.env, PORT: '0', DATA_DIR: folder },
    })
    let failed = ''
    child.stderr.on('data', data => {
      failed += data
    })
    await expect.poll(done).toBe(true)
    expect(failed).toBe('')
    child.kill()
    // The process must be gone before the next one uses the folder, or before it is deleted.
    await new Promise(ended => child.once('close', ended))
  }
  rmSync(folder, { recursive: true })
})
