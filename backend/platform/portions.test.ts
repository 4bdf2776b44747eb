/*
 * Follows the deletion of a tag that 1,000 contacts carry, through a stop in the middle and a
 * second backend on the same directory. The call is started but not awaited, so the test can look
 * at the half-done state, add one more contact and close the store. `resumeCalls` then has to
 * finish the work from what lies on disk.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { Contacts } from 'backend/contacts/kinds'
import { Tags } from 'backend/record/kinds'
import { rules } from 'backend/rules'
import { eventually, openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { afterAll, expect, test } from 'vitest'
import { Backend } from './backend'
import { UnfinishedCalls } from './kinds'
import { checkLinks } from './links'
import { Me } from './me'
import { resumeCalls } from './portions'

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-portions-'))
afterAll(() => rmSync(dataDir, { recursive: true }))

test('a tag that many have goes in portions, from those too who get it meanwhile, and at last itself, also after a restart', async () => {
  const { backend, callAs, personOf } = await openDemo({ dataDir })
  const me = personOf('demo')
  const tagged = (_id: string) => clean(ContactRecord, { _id, contactname: _id, tagIds: ['expo', 'kept'] })
  me.transaction(() => {
    me.insert(Tags, { _id: 'expo', name: 'Expo' })
    for (let index = 0; index < 1_000; index++) me.insert(Contacts, tagged(`contact${index}`))
  })
  const removal = callAs('demo', 'deleteTag', 'expo') as Promise<unknown>
  // One turn of the event loop lets some portions through but not all, which the two bounds below
  // confirm.
  await nextTurn()
  const left = me.lookUp(Contacts, 'tagIds', 'expo').length
  expect(left).toBeGreaterThan(0)
  expect(left).toBeLessThan(1_000)
  me.transaction(() => me.insert(Contacts, tagged('late')))
  backend.store.close()
  await expect(removal).rejects.toThrow('stopped')

  const restarted = new Backend(backend.settings, rules)
  const again = new Me(restarted, me.id)
  // The tag outlasts the stop because it goes only after its contacts have lost it.
  expect(again.get(Tags, 'expo')).toBeDefined()
  resumeCalls(restarted)
  await eventually(() => expect(again.get(Tags, 'expo')).toBeUndefined())
  expect(again.lookUp(Contacts, 'tagIds', 'expo')).toEqual([])
  // The other tag stays on all 1,000 contacts and the late one.
  expect(again.lookUp(Contacts, 'tagIds', 'kept')).toHaveLength(1_001)
  expect(again.find(UnfinishedCalls)).toEqual([])
  // A form that was open all the time does not bring it back.
  expect(() => checkLinks(again, Contacts, tagged('tooLate'))).toThrow('No object found')
  // Closed here, before `afterAll` removes the directory.
  restarted.store.close()
})
