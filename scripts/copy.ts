// Has the running back-end write a copy of all records, and ends when it stands.
import { existsSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { copyFile, wishFile } from 'backend/platform/copies'
import { settingsFrom } from 'backend/platform/settings'
import { databaseFile, isInUse } from 'backend/platform/storage'

const { dataDir = '' } = settingsFrom(process.env)
const inFolder = (name: string) => join(dataDir, name)

function end(problem: string): never {
  console.error(problem)
  process.exit(1)
}

async function takeWish() {
  while (existsSync(inFolder(wishFile))) {
    if (!isInUse(dataDir)) {
      rmSync(inFolder(wishFile))
      end(`Tolvan is not running in ${dataDir}. Copy the folder as it is: nothing in it changes`)
    }
    await setTimeout(1000)
  }
}

if (!existsSync(inFolder(databaseFile))) end(`There are no records in ${dataDir}. Say where they are with DATA_DIR`)
// The copy that somebody else waits for may be older than what he wants who asks now.
await takeWish()
const asked = Date.now()
writeFileSync(inFolder(wishFile), '')
await takeWish()
const written = statSync(inFolder(copyFile), { throwIfNoEntry: false })?.mtimeMs ?? 0
if (written < asked) end('No copy could be written. The back-end has said why where it was started')
console.log(`All records stand in ${inFolder(copyFile)}`)
