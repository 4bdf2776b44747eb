import { copyFile } from './platform/copies'
import { settingsFrom } from './platform/settings'
import { startBackend } from './start'

const settings = settingsFrom(process.env)
const { host, port, dataDir } = settings

const otherFolder = 'choose another folder with DATA_DIR'
/** Why it cannot start, by the codes of the errors, where the person at the keyboard can do something about it. */
const advice = {
  'EACCES EPERM': `Tolvan may not use ${dataDir} or port ${port}. Choose others with DATA_DIR and PORT`,
  'EROFS ENOTDIR EEXIST': `${dataDir} cannot be written to. Please ${otherFolder}`,
  'ENOSPC SQLITE_FULL': `The disk with ${dataDir} is full. Make room there, or ${otherFolder}`,
  // The database has no code for a file that it cannot open.
  '': `Tolvan cannot open ${dataDir}/tolvan.db. Make it a file that you may read and write, or ${otherFolder}`,
  'SQLITE_NOTADB SQLITE_CORRUPT': `The records in ${dataDir} are damaged. README.md says how to start from ${copyFile}, or ${otherFolder}`,
  NO_RECORDS: `${dataDir} holds a company's files, but not its records. Bring back its tolvan.db from a copy, or ${otherFolder}`,
  LATER_DATA: `${dataDir} was written by a later version of Tolvan. Start that one, or ${otherFolder}`,
  OTHER_KEY: `What is stored in ${dataDir} was locked with another key. Bring back its secret.key, or the SECRET_KEY of that time`,
  SQLITE_BUSY: `Tolvan is running in ${dataDir} already. Stop it, or ${otherFolder}`,
  EADDRINUSE: `Port ${port} is taken. Choose another one, e.g. PORT=${port + 1} npm start`,
  ERR_SOCKET_BAD_PORT: 'PORT has to be a number up to 65535, e.g. PORT=3000 npm start',
  'EADDRNOTAVAIL ENOTFOUND EAI_AGAIN': `This machine has no address ${host}. Leave HOST out, or open Tolvan to the network with HOST=0.0.0.0`,
  BAD_SMTP_URL: 'SMTP_URL has to be an address like smtps://user:password@mail.example',
}

const { url, demoPassword, stop } = await startBackend(settings).catch(error => {
  const [, sentence] = Object.entries(advice).find(([codes]) => codes.split(' ').includes(error.code)) ?? []
  if (!sentence) throw error
  console.error(sentence)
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
