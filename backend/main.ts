import { settingsFrom } from './platform/settings'
import { startBackend } from './start'

const settings = settingsFrom(process.env)
const { port, dataDir } = settings

const unusable = `${dataDir} cannot be written to. Choose another folder with DATA_DIR`
const forbidden = `Tolvan may not use ${dataDir} or port ${port}. Choose others with DATA_DIR and PORT`
const damaged = `The records in ${dataDir} are damaged. Bring back its tolvan.db from a copy, or choose another folder with DATA_DIR`
/** Why it cannot start, where the person at the keyboard can do something about it. */
const advice: Record<string, string> = {
  EACCES: forbidden,
  EPERM: forbidden,
  EROFS: unusable,
  ENOTDIR: unusable,
  EEXIST: unusable,
  SQLITE_NOTADB: damaged,
  SQLITE_CORRUPT: damaged,
  EADDRINUSE: `Port ${port} is taken. Choose another one, e.g. PORT=${port + 1} npm start`,
  SQLITE_BUSY: `Tolvan is running in ${dataDir} already. Stop it, or choose another folder with DATA_DIR`,
  LATER_DATA: `${dataDir} was written by a later version of Tolvan. Start that one, or choose another folder with DATA_DIR`,
  OTHER_KEY: `What is stored in ${dataDir} was locked with another key. Bring back its secret.key, or the SECRET_KEY of that time`,
}

const { url, demoPassword, stop } = await startBackend(settings).catch(error => {
  if (!Object.hasOwn(advice, error.code)) throw error
  console.error(advice[error.code])
  process.exit(1)
})

console.log(`\n  Tolvan is open at ${url}`)
if (demoPassword)
  console.log(`  Sign in as demo, manager or seller with the password ${demoPassword} (it is shown only now)`)
console.log()

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, async () => {
    await stop()
    process.exit(0)
  })
