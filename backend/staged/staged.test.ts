/*
 * Plays through the life of deals and projects by calling the backend as different users: moving
 * between stages, winning, losing, reopening, and placing cards by hand. Before each test four
 * open deals are put into the stage 'meeting' anew; changes to products, projects, pipelines and
 * rights stay unless a test undoes them. Most checks read the stored record again. Where `toBe`
 * compares it with an earlier reading, the record must be the very same object, so it was not even
 * rewritten with equal values.
 */
import { Journal } from 'backend/activity/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { openFirst } from 'model/staged/rows'
import { beforeEach, expect, test } from 'vitest'
import { Pipelines } from './kinds'

const { backend, callAs, personOf, publishTo, refuse } = await openDemo()
const me = personOf('demo')
const { database } = backend.store
/**
 * Writes straight into the table, past the checks of the calls, to set up a state that a test
 * needs.
 */
const put = <Doc extends Document>(kind: Parameters<typeof me.table<Doc>>[0], document: Doc) =>
  database.transaction(() => database.put(me.table(kind), document))

/**
 * Gives the reason of a refused call. When nothing is thrown it returns undefined, so a call that
 * wrongly succeeds fails the comparison.
 */
const refusal = (call: () => unknown) => {
  try {
    call()
  } catch (error) {
    return (error as CallError).error
  }
}
const deal = (id = 'one') => me.wants(Deals, id)
const cards = () =>
  me
    .find(Deals, { line: 'meeting', status: null })
    .sort((a, b) => a.index! - b.index!)
    .map(({ _id }) => _id)

beforeEach(() => {
  // Has to be read before the removal below, because the model for the new deals may itself stand
  // in 'meeting'.
  const [known] = me.find(Deals, { status: null })
  database.transaction(() => {
    // Takes away whatever stands in the stage. A deal that a test moved elsewhere is overwritten
    // further down, as its id is the same.
    for (const { _id } of me.find(Deals, { line: 'meeting' })) database.remove(me.table(Deals), _id)
    for (const [index, _id] of ['one', 'two', 'hidden', 'three'].entries()) {
      // Three days ago, so that a stage left now has lasted a while and an earlier closing day can
      // be tried.
      const sDate = new Date(Date.now() - 3 * 86_400_000)
      const lineDates = [{ line_id: 'meeting', sDate, eDate: null }]
      // Places run from 1 to 4. The project is cleared, since the copied deal might already have
      // one.
      const at = { pipe: 'sales', line: 'meeting', lineDates, index: index + 1, project_id: undefined }
      database.put(me.table(Deals), { ...known!, ...at, _id, status: null, groupId: 'none' })
    }
  })
})

test('a deal is in one stage at a time, and its days there are counted', () => {
  // The last argument is the stage where the caller believes the deal to be; if that is wrong, the
  // move is refused.
  callAs('demo', 'editLeadPipeline', { pipe: 'wholesale', line: 'samples' }, 'one', 'meeting')
  expect(deal()).toMatchObject({ pipe: 'wholesale', line: 'samples' })
  expect(deal().lineDates).toMatchObject([
    { line_id: 'meeting', eDate: expect.any(Date) },
    { line_id: 'samples', eDate: null },
  ])
  const before = deal()
  // The deal already stands there, so the second call must change nothing.
  callAs('demo', 'editPipelineWithClick', 'one', 'samples')
  expect(deal()).toEqual(before)
  // A single entry: the repeated move left no trace. It holds the names of pipelines and stages,
  // not their ids.
  expect(me.entries(Journal).lookUp('one')).toMatchObject([
    { action: 'change_pipeline', last_pipe: 'Satış', last_line: 'Görüş', new_pipe: 'Topdan' },
  ])
})

test('open deals stand before those that were closed, and the latest first in both', () => {
  const day = (date: number) => new Date(2026, 0, date)
  const open = { status: null, endDay: undefined }
  // The days contradict each other on purpose. Of the closed deals 'one' was created later but
  // 'three' ended later, and the end decides. The open ones have no end, so the day of creation
  // puts 'hidden' before 'two'.
  database.transaction(() => {
    me.change(Deals, 'one', { createdAt: day(9), status: true, endDay: day(10) })
    me.change(Deals, 'two', { createdAt: day(1), ...open })
    me.change(Deals, 'three', { createdAt: day(8), status: false, endDay: day(20) })
    me.change(Deals, 'hidden', { createdAt: day(2), ...open })
  })
  const inStage = { conditions: [{ pipe: 'sales', line: 'meeting' }] }
  const { all_leads } = publishTo('demo', 'getLeads', 10, 0, { [openFirst]: 1 }, inStage)
  expect(all_leads!.map(({ _id }) => _id)).toEqual(['hidden', 'two', 'three', 'one'])
})

// 'samples' is a stage of another pipeline, so a deal in 'sales' cannot go there. 'newRequest' is
// a wrong belief about where the deal stands. The last two cases treat an open deal as if it were
// closed.
test.each<[string, unknown[], unknown]>([
  ['editPipelineWithClick', ['one', 'samples'], TolvanErrorReasons.noObjectFound],
  ['editLeadPipeline', [{ pipe: 'sales', line: 'samples' }, 'one', 'meeting'], TolvanErrorReasons.noObjectFound],
  ['editLeadPipeline', [{ pipe: 'sales', line: 'contract' }, 'one', 'newRequest'], TolvanErrorReasons.movedMeanwhile],
  ['changeLeadStatusFailed', ['one', 'no such reason', ''], TolvanErrorReasons.noObjectFound],
  ['changeLeadStatusFailed', ['one', 'noNeed', '', true], TolvanErrorReasons.alreadyOpen],
  ['changeLeadStatusBack', ['one', true], TolvanErrorReasons.alreadyOpen],
])('%s %j is refused and changes nothing', (name, args, reason) => {
  const before = deal()
  expect(refusal(() => callAs('demo', name, ...args))).toEqual(reason)
  expect(deal()).toBe(before)
})

test('nobody moves a deal into a stage that is archived', () => {
  const sales = me.wants(Pipelines, 'sales')
  put(Pipelines, { ...sales, lines: sales.lines.map(line => ({ ...line, archive: line._id === 'contract' })) })
  expect(refusal(() => callAs('demo', 'editPipelineWithClick', 'one', 'contract'))).toBe(
    TolvanErrorReasons.noObjectFound,
  )
  // The pipeline is put back by hand, since the preparation before each test renews only deals.
  put(Pipelines, sales)
})

test('who comes second is told what has happened; the deal stays as it was closed until it is reopened', () => {
  callAs('demo', 'changeLeadStatusFailed', 'one', 'noNeed', 'Next year')
  const failed = deal()
  expect(failed).toMatchObject({ status: false, fail_desc: 'Next year', endDay: expect.any(Date) })
  // Closing ends the running period too, so no stage goes on counting days.
  expect(failed.lineDates.every(({ eDate }) => eDate)).toBe(true)
  // Winning, losing again and moving are all refused with the same reason, which tells the second
  // person what the first one did.
  for (const call of [
    () => callAs('manager', 'changeLeadStatusCompleted', 'one', new Date()),
    () => callAs('manager', 'changeLeadStatusFailed', 'one', 'noAnswer', ''),
    () => callAs('manager', 'changeLeadLine', 'one', 'contract', ['one']),
  ])
    expect(refusal(call)).toBe(TolvanErrorReasons.alreadyFailed)
  expect(deal()).toBe(failed)

  // The last argument says how the deal was closed: false after a loss, true after a win.
  callAs('manager', 'changeLeadStatusBack', 'one', false)
  // It does not return to place 1. The others still hold 2, 3 and 4, so it goes behind them as 5.
  expect(deal()).toMatchObject({ status: null, line: 'meeting', index: 5 })
  expect([deal().endDay, deal().fail_reason, deal().fail_desc]).toEqual([undefined, undefined, undefined])
  // Exactly one period runs again, in the stage where the deal stood when it was closed.
  expect(deal().lineDates.filter(({ eDate }) => !eDate)).toMatchObject([{ line_id: 'meeting' }])
})

test('whoever sends the same again because the answer got lost has done it once', () => {
  // Both calls share the same day and the same project id, as a repeated request would.
  const won = ['one', new Date(), { _id: 'once', line: 'planning' }]
  callAs('demo', 'changeLeadStatusCompleted', ...won)
  const before = deal()
  callAs('demo', 'changeLeadStatusCompleted', ...won)
  expect(deal()).toBe(before)
  // The same arguments from another person are no repetition, so he hears that the deal is won
  // already.
  expect(refusal(() => callAs('manager', 'changeLeadStatusCompleted', ...won))).toBe(TolvanErrorReasons.alreadyWon)
})

test('two people start a project: the second does not plan it anew', () => {
  const [project] = me.find(Projects, { status: null, line: 'planning' })
  put(Projects, { ...project!, _id: 'work', started: false })
  // The third argument names the stage where the work begins and the order of its cards.
  const start = ['work', '01.03.2027 - 14.03.2027', ['purchase', ['work']]]
  callAs('demo', 'startThisProject', ...start)
  const started = me.wants(Projects, 'work')
  expect(started).toMatchObject({ started: true, line: 'purchase' })
  expect(refusal(() => callAs('manager', 'startThisProject', 'work', '01.04.2027 - 02.04.2027'))).toBe(
    TolvanErrorReasons.alreadyStarted,
  )
  // The same person with the same plan is answered without an error, and the project is not
  // written again.
  callAs('demo', 'startThisProject', ...start)
  expect(me.wants(Projects, 'work')).toBe(started)
})

test('a day that lies before the last stage ends it where it began', () => {
  // The visit began three days ago, so ending it in 2020 would give a negative stay; its end is
  // set to its beginning instead.
  callAs('demo', 'changeLeadStatusCompleted', 'one', new Date('2020-01-01'))
  const [visit] = deal().lineDates
  expect(visit!.eDate).toEqual(visit!.sDate)
})

test('a deal becomes one project, in the same step in which it is won', () => {
  const next = { _id: 'next', line: 'planning' }
  // The stage for the project does not exist, and this must also stop the winning: otherwise there
  // would be a won deal without its project.
  expect(refusal(() => callAs('demo', 'changeLeadStatusCompleted', 'one', new Date(), { ...next, line: 'gone' }))).toBe(
    TolvanErrorReasons.noObjectFound,
  )
  expect(deal().status).toBe(null)

  callAs('demo', 'changeLeadStatusCompleted', 'one', new Date(), next)
  expect(me.wants(Projects, 'next')).toMatchObject({ projectname: deal().leadname, line: 'planning', started: false })
  expect(deal()).toMatchObject({ status: true, project_id: 'next' })
  callAs('demo', 'changeLeadStatusBack', 'one', true)
  // Reopening leaves the project linked to the deal. Winning it again therefore keeps 'next', and
  // 'second' is never created.
  callAs('demo', 'changeLeadStatusCompleted', 'one', new Date(), { ...next, _id: 'second' })
  expect(deal()).toMatchObject({ status: true, project_id: 'next' })
  expect(me.get(Projects, 'second')).toBeUndefined()
})

test('what a won deal sold leaves its store once and comes back when the deal is reopened', () => {
  // Needs a product without variants that has stock in its first store, so that one number tells
  // everything.
  const product = me.find(Products, ({ multiVariant, stores }) => !multiVariant && !!stores?.[0]?.count)[0]!
  const { store, count } = product.stores![0]!
  put(Products, { ...product, trackInventory: true, stores: [{ store, count, active: true }] })
  const line = { _id: product._id, type: 1 as const, count, store, trackInventory: true }
  const [offer] = me.find(Offers)
  // Each of the two offers sells the whole stock, so only one of the deals can be won.
  put(Offers, { ...offer!, _id: 'ours', lead: 'one', products: [line] })
  put(Offers, { ...offer!, _id: 'theirs', lead: 'two', products: [line] })
  const left = () => me.wants(Products, product._id).stores![0]!.count
  const remains = () => publishTo('demo', 'leadRemains', ['one']).lead_remains

  callAs('demo', 'changeLeadStatusCompleted', 'one', new Date())
  expect(left()).toBe(0)
  expect(remains()).toMatchObject([{ hasSold: true }])
  // The first deal has emptied the store. The refusal names the product that is lacking, and the
  // second deal stays open.
  expect(refusal(() => callAs('demo', 'changeLeadStatusCompleted', 'two', new Date()))).toMatchObject({
    reason: 1,
    product: { name: product.name },
  })
  expect(deal('two').status).toBe(null)
  // Reopening gives back exactly what was taken, and the deal no longer counts as sold.
  callAs('demo', 'changeLeadStatusBack', 'one', true)
  expect(left()).toBe(count)
  expect(remains()).toMatchObject([{ hasSold: false }])
})

// The first list is what the person sees after the drop, without 'hidden'; the second is what must
// be stored. Put behind 'two', 'three' needs a place between 2 and 3 to come before 'hidden'.
// Alone in the list it has no neighbour to go by and stays last.
test.each<[string[], string[]]>([
  [
    ['three', 'one', 'two'],
    ['three', 'one', 'two', 'hidden'],
  ],
  [
    ['one', 'three', 'two'],
    ['one', 'three', 'two', 'hidden'],
  ],
  [
    ['one', 'two', 'three'],
    ['one', 'two', 'three', 'hidden'],
  ],
  [['three'], ['one', 'two', 'hidden', 'three']],
])('a card put down as %j lies behind the one above it, hidden ones included', (order, result) => {
  const others = cards().map(id => deal(id))
  callAs('demo', 'changeLeadLine', 'three', 'meeting', order)
  expect(cards()).toEqual(result)
  // Only the moved card may be written; all others must be the same objects as before.
  for (const each of others) if (each._id !== 'three') expect(deal(each._id)).toBe(each)
})

test('cards keep their order however often somebody puts one between the same two', () => {
  // Each round puts a card into the gap that the last one left. If places were merely halved
  // between neighbours, a gap of 1 would be used up after some 52 rounds, as a double has no finer
  // steps; 120 rounds go well beyond that.
  for (let time = 0; time < 120; time++) {
    const moved = time % 2 ? 'two' : 'three'
    const other = time % 2 ? 'three' : 'two'
    callAs('demo', 'changeLeadLine', moved, 'meeting', ['one', moved, other])
    expect(cards()).toEqual(['one', moved, other, 'hidden'])
  }
})

test('a project that was not started stays where it is', () => {
  const [known] = me.find(Projects, { status: null })
  put(Projects, { ...known!, _id: 'waiting', started: false, pipe: 'fitting', line: 'planning' })
  const { mustBeStarted } = TolvanErrorReasons
  // Moving and completing are both refused until the project is started; afterwards the same two
  // calls go through.
  expect(refusal(() => callAs('demo', 'editPlanningPipelineWithClick', 'waiting', 'purchase'))).toBe(mustBeStarted)
  expect(refusal(() => callAs('demo', 'changeProjectStatusCompleted', 'waiting'))).toBe(mustBeStarted)
  put(Projects, { ...me.wants(Projects, 'waiting'), started: true })
  callAs('demo', 'editPlanningPipelineWithClick', 'waiting', 'purchase')
  callAs('demo', 'changeProjectStatusCompleted', 'waiting')
  expect(me.wants(Projects, 'waiting')).toMatchObject({ line: 'purchase', status: true })
})

test('who may not change a field changes it in no way', () => {
  // One call needs `line` and the other `status`, so each refused field is tried by a call of its
  // own.
  refuse('sellers', 'deals', 'status', 'line')
  const denied = TolvanErrorReasons.accessDenied
  expect(refusal(() => callAs('seller', 'editPipelineWithClick', 'one', 'contract'))).toEqual(denied)
  expect(refusal(() => callAs('seller', 'changeLeadStatusFailed', 'one', 'noNeed', ''))).toEqual(denied)
})
