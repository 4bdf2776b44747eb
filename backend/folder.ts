import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

let folders: string | undefined

/** For a back-end without a data folder: it goes when the process ends. */
export function temporaryFolder(): string {
  if (!folders) {
    const made = mkdtempSync(join(tmpdir(), 'tolvan-'))
    folders = made
    process.once('exit', () => rmSync(made, { recursive: true, force: true }))
  }
  return mkdtempSync(join(folders, 'data-'))
}
