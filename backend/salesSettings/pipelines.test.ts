/*
 * Checks the calls for deal pipelines and their stages on one shared demo company: numbering, the
 * count told on archiving, and the refusals while deals remain. The tests put back or delete what
 * would disturb the next one.
 */
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { Pipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import type { PipelineRecord } from 'model/deals/pipelines'
import { expect, test } from 'vitest'

const { backend, callAs, publishTo } = await openDemo()
const { store } = backend
const pipelines = store.table(Pipelines, demoTenant)
const names = () => (publishTo('demo', 'pipelineAll').user_pipeline as PipelineRecord[]).map(({ pipe }) => pipe)
/**
 * Gives each stage as its place and name, such as "1 A", so one comparison covers both.
 */
const stagesOf = (id: string) => pipelines.get(id)!.lines.map(({ name, index }) => `${index} ${name}`)

test('pipelines and stages are numbered without gaps, whatever is added, moved and deleted', () => {
  const before = names()
  callAs('manager', 'addPipe', { _id: 'export', pipe: ' İxrac ', hope: true })
  // The same id again changes the pipeline instead of adding a second, so the name is expected
  // just once below.
  callAs('manager', 'addPipe', { _id: 'export', pipe: 'İxrac', hope: true })
  // Only one id is named; the others are expected to follow in the order they had.
  callAs('manager', 'updatePipeIndex', ['export'])
  expect(names()).toEqual(['İxrac', ...before])
  expect(pipelines.find({}, { index: 1 }).map(({ index }) => index)).toEqual([1, ...before.map((_, i) => i + 2)])

  for (const name of ['a', 'b', 'c']) callAs('manager', 'addLine', { _id: name, name, percentage: '10' }, 'export')
  // The stage b is not named and comes after c and a. Deleting c then moves a from 2 to 1 and b
  // from 3 to 2.
  callAs('manager', 'updateLinesIndex', 'export', ['c', 'a'])
  callAs('demo', 'editLine', { _id: 'a', name: 'A', percentage: '' }, 'export')
  callAs('demo', 'archiveLine', 'export', 'c', true)
  callAs('demo', 'deleteLine', 'export', 'c')
  expect(stagesOf('export')).toEqual(['1 A', '2 b'])

  callAs('demo', 'deletePipeline', 'export')
  expect(names()).toEqual(before)
})

test('whoever archives a stage hears how many open deals no board shows any more', () => {
  const [deal] = store.table(Deals, demoTenant).find({ status: null })
  const open = store.table(Deals, demoTenant).find({ status: null, line: deal!.line })
  expect(callAs('demo', 'archiveLine', deal!.pipe, deal!.line, true)).toBe(open.length)
  // Brings the stage back for the next test.
  callAs('demo', 'archiveLine', deal!.pipe, deal!.line, false)
})

test('a pipeline or a stage with deals stays, also where the person sees none of them', () => {
  const [deal] = store.table(Deals, demoTenant).find()
  store.database.transaction(() => {
    // Belongs to another group and to nobody the manager is, so only a check that looks past his
    // rights finds it.
    const hidden = { ...deal!, _id: 'hidden', groupId: 'sellers', responsibleUser: 'none', followers: [], line: 'only' }
    store.database.put(store.table(Deals, demoTenant), hidden)
  })
  callAs('demo', 'addLine', { _id: 'only', name: 'Only', percentage: '' }, deal!.pipe)
  const refusal = (...call: [string, ...unknown[]]) => {
    try {
      callAs('manager', ...call)
    } catch (error) {
      // When the call goes through, nothing is returned and the comparison with the expected code
      // fails.
      return (error as { error: unknown }).error
    }
  }
  expect(refusal('deleteLine', deal!.pipe, 'only')).toBe('settings.bu_merhelede_sozlesme_movcuddur')
  expect(refusal('deletePipeline', deal!.pipe)).toBe('settings.bu_qifda_sozlesme_movcuddur')
  const other = pipelines.find().find(({ _id }) => _id !== deal!.pipe)!
  // The id is taken by a stage of a different pipeline, which is enough for a refusal.
  expect(refusal('addLine', { _id: 'only', name: 'Twin', percentage: '' }, other._id)).toBe('Unique key violation')
})
