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
  older.write([{ tenant: 'us', kind: 'contact', id: 'ann', document: contact }])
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

  expect(opened()).toEqual([contact])
  setVersion(0)
  expect(opened()).toEqual([{ _id: 'ann', contactname: 'Ann', phones, phoneKeys: ['501112210'] }])
  setVersion(upgrades.length + 1)
  expect(opened).toThrow('Written by a later version')
})
