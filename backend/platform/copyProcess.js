// A process of its own: one that reads a database besides using it loses the lock that keeps others out.
import { closeSync, copyFileSync, fsyncSync, openSync } from 'node:fs'
import Database from 'libsql'

const [, , from, to] = process.argv
copyFileSync(from, to)
const database = new Database(to)
// From here on it is one plain file, with no log beside it.
database.exec('PRAGMA journal_mode = DELETE')
const { integrity_check: found } = database.prepare('PRAGMA integrity_check(1)').get()
database.close()
if (found !== 'ok') throw new Error(`The records are damaged: ${found}`)
const file = openSync(to, 'r+')
fsyncSync(file)
closeSync(file)
