import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { afterEach, expect, test } from 'vitest'
import { openStorage } from './storage'

const folder = mkdtempSync(join(tmpdir(), 'tolvan-upgrades-'))
afterEach(() => rmSync(folder, { recursive: true }))

test('records of an earlier version are brought up to date once', () => {
  const older = openStorage(folder)
  const phones = [{ type: 'work', number: '050 111 22 10 ext. 12' }]
  const contact = { _id: 'ann', contactname: 'Ann', phones, phoneKeys: ['50111221012'], leads: ['sale'] }
  const file = { _id: 'file', name: '\u202egnp\ud800.exe' }
  older.write([
    { tenant: 'us', kind: 'contact', id: 'ann', document: contact },
    { tenant: 'us', kind: 'files', id: 'file', document: file },
  ])
  older.close()
  const write = (sql: string) => {
    const database = new Database(join(folder, 'tolvan.db'))
    database.exec(sql)
    database.close()
  }
  const opened = () => {
    const storage = openStorage(folder)
    const documents = [...storage.rows()].map(({ document }) => document)
    storage.close()
    return documents
  }

  expect(opened()).toEqual([contact, file])
  // So far the first versions went, which only counted.
  write('DROP TABLE upgrades; PRAGMA user_version = 6')
  expect(opened()).toEqual([contact, { _id: 'file', name: 'gnp.exe' }])
  // A branch that lacked one of them has opened the folder.
  write("DELETE FROM upgrades WHERE name = 'contacts: no deals'")
  const { leads: _, ...withoutDeals } = contact
  expect(opened()).toEqual([withoutDeals, { _id: 'file', name: 'gnp.exe' }])
  write("INSERT INTO upgrades VALUES ('contacts: of next year')")
  expect(opened).toThrow('Written by a later version')
})
