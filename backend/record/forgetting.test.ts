/*
 * Puts three import logs of different age and state into a demo backend, runs forgetOldTraces once
 * and checks which ones are left.
 */
import { openDemo } from 'backend/testing'
import { clean } from 'model/platform/schema'
import { ImportLogRecord } from 'model/record/imports'
import { expect, test } from 'vitest'
import { forgetOldTraces } from './forgetting'
import { ImportLogs } from './kinds'

test('the log of an import goes after a week, unless it is still running', async () => {
  const { backend, personOf } = await openDemo()
  const me = personOf('demo')
  const put = (_id: string, days: number, importedData: number) => {
    const createdAt = new Date(Date.now() - days * 86_400_000)
    me.insert(ImportLogs, clean(ImportLogRecord, { _id, userId: me.id, fileId: _id, importedData, createdAt }))
  }
  me.transaction(() => {
    // Eight days is past the limit of seven, so 'over' goes; -1 keeps 'running' despite its age,
    // and 'latest' stays because six days is too recent.
    put('over', 8, 20)
    put('running', 8, -1)
    put('latest', 6, 0)
  })
  forgetOldTraces(backend)
  expect(me.find(ImportLogs).map(({ _id }) => _id)).toEqual(['running', 'latest'])
})
