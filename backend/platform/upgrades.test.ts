import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { afterEach, expect, test } from 'vitest'
import { openStorage } from './storage'
import { upgrades } from './upgrades'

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
  const setVersion = (version: number) => {
    const database = new Database(join(folder, 'tolvan.db'))
    database.exec(`PRAGMA user_version = ${version}`)
    database.close()
  }
  const opened = () => {
    const storage = openStorage(folder)
    const documents = [...storage.rows()].map(({ document }) => document)
    storage.close()
    return documents
  }

  expect(opened()).toEqual([contact, file])
  setVersion(0)
  expect(opened()).toEqual([
    { _id: 'ann', contactname: 'Ann', phones, phoneKeys: ['501112210'] },
    { _id: 'file', name: 'gnp.exe' },
  ])
  setVersion(upgrades.length + 1)
  expect(opened).toThrow('Written by a later version')
})
