import { copyFile } from './platform/copies'
import type { Settings } from './platform/settings'

const otherFolder = 'choose another folder with DATA_DIR'

/** Why it cannot start, by the codes of the errors, where the person at the keyboard can do something about it. */
const adviceFor = ({ host, port, dataDir }: Settings) => ({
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
})

/** Ends the process with one sentence, or with the error itself where there is nothing to advise. */
export function endWith(error: unknown, settings: Settings): never {
  const { code } = error as { code?: string }
  const advice = Object.entries(adviceFor(settings)).find(([codes]) => codes.split(' ').includes(String(code)))
  if (!advice) throw error
  console.error(advice[1])
  process.exit(1)
}
