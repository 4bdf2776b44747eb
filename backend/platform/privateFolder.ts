import { chmodSync, mkdirSync } from 'node:fs'

/** A folder that other users of the machine cannot look into. It may have been there before, open to all of them. */
export function privateFolder(path: string): string {
  mkdirSync(path, { recursive: true, mode: 0o700 })
  chmodSync(path, 0o700)
  return path
}
