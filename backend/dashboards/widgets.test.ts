/*
 * Tests what becomes of the cards on a dashboard: their order, who may make or see them, and how
 * they hold the pipelines they count. Calls are made as a browser makes them, and what is stored
 * is read through demo. Cards and their order are emptied before each test, but pipelines are not,
 * so the tests that add one also delete it.
 */
import { Users } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { cardsOf, fixedCards } from 'model/dashboards/cards'
import { WidgetRecord } from 'model/dashboards/widgets'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { beforeEach, expect, test } from 'vitest'
import { Widgets } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()
const demo = personOf('demo')
const fixed = Object.keys(fixedCards)
/**
 * A function, since the settings have to be read anew after each call.
 */
const cards = () => cardsOf(demo.user.settings)
/**
 * The ranks sent here start at 0 but are not read: the method goes by the sequence of the items,
 * and arrange numbers them from 1.
 */
const order = (ids: readonly string[], moved?: string) =>
  callAs(
    'demo',
    'update.user.dashboardSettings',
    ids.map((_id, rank) => ({ _id, rank })),
    moved,
  )

/**
 * The blanks around the name are meant to go: the card is expected as Wholesale, and a name of
 * blanks alone is refused.
 */
const widget = { _id: 'open', name: ' Wholesale ', analyticType: 'lead', conditions: [{ pipe: 'wholesale' }] }

beforeEach(() =>
  demo.transaction(() => {
    for (const { _id } of demo.find(Widgets)) demo.remove(Widgets, _id)
    // Without a stored order, the fixed cards stand as they do in fixedCards.
    demo.change(Users, demo.id, { settings: { ...demo.user.settings, dashboardSettings: [] } })
  }),
)

test('a new card comes after all others, once however often it is sent, and goes without a trace', async () => {
  await callAs('demo', 'add.widget', widget)
  // The same id is sent again, as after a lost answer. The list of widgets below must still hold a
  // single one.
  await callAs('demo', 'add.widget', widget)
  expect(cards()).toEqual([...fixed, 'open'])
  expect(publishTo('demo', 'getWidgets')).toMatchObject({ widgets: [{ _id: 'open', name: 'Wholesale' }] })
  await callAs('demo', 'delete.widget', 'open')
  expect([cards(), demo.find(Widgets)]).toEqual([fixed, []])
})

test('what two browsers do at once both holds', async () => {
  const [first, second, third, ...others] = fixed as [string, string, string, ...string[]]
  // One moves the second card to the front, while the other, which has not heard of it, moves the first behind the third.
  await order([second, first, third, ...others], second)
  await callAs('demo', 'add.widget', widget)
  // The order sent knows nothing of the new card. Since only the moved card is placed, behind the
  // third one, the new card keeps its place at the end.
  await order([second, third, first, ...others], first)
  expect(cards()).toEqual([second, third, first, ...others, 'open'])
  // The card just before the moved one is gone, so the next one before it counts, which is the
  // third. If the missing one were taken, its index of -1 would put the card at the front. That
  // the second is sent last changes nothing.
  await order([third, 'gone', first, second, ...others], first)
  expect(cards()).toEqual([second, third, first, ...others, 'open'])
})

test('cards that an order does not name stay, unknown ones are dropped', async () => {
  // No card is named as moved, so the whole order is applied: the named card comes first, the
  // others follow as they stood.
  await order([fixed[1]!, 'unknown'])
  expect(cards()).toEqual([fixed[1], fixed[0], ...fixed.slice(2)])
})

test('a card that is newer than the order of somebody comes after all others, and stays where he puts it', async () => {
  const [newest, ...others] = fixed as [string, ...string[]]
  // Such an order is what is left from a time before the newest card: it names all others, with
  // ranks from 1 as arrange stores them.
  const dashboardSettings = [...others, 'open'].map((_id, index) => ({ _id, rank: index + 1 }))
  demo.transaction(() => {
    demo.insert(Widgets, { ...WidgetRecord.parse(widget), userId: demo.id })
    demo.change(Users, demo.id, { settings: { ...demo.user.settings, dashboardSettings } })
  })
  expect(cards()).toEqual([...others, 'open', newest])
  // Nothing stands before the moved card in what is sent, so it goes to the front.
  await order([newest, ...others, 'open'], newest)
  await callAs('demo', 'delete.widget', 'open')
  expect(cards()).toEqual(fixed)
})

test.each([
  ['deals', 'lead', ['addPipe', 'addLine', 'deleteLine', 'deletePipeline']],
  ['projects', 'project', ['addPlanningPipe', 'addPlanningLine', 'deletePlanningLine', 'deletePlanningPipeline']],
] as const)('a pipeline or stage of %s is not deleted while a card counts it', async (_, analyticType, methods) => {
  const [addPipeline, addStage, deleteStage, deletePipeline] = methods
  await callAs('demo', addPipeline, { _id: 'empty', pipe: 'Empty' })
  await callAs('demo', addStage, { _id: 'first', name: 'First' }, 'empty')
  // The condition names both the pipeline and the stage, so this one card holds either of them.
  await callAs('demo', 'add.widget', { ...widget, analyticType, conditions: [{ pipe: 'empty', line: 'first' }] })
  const refusal = expect.objectContaining({
    error: expect.objectContaining({ text: 'settings.isCounted', names: expect.stringMatching(/^Wholesale \(.+\)$/) }),
  })
  expect(() => callAs('manager', deleteStage, 'empty', 'first')).toThrow(refusal)
  expect(() => callAs('manager', deletePipeline, 'empty')).toThrow(refusal)
  await callAs('demo', 'delete.widget', 'open')
  // Once the card is gone, the same two calls go through.
  await callAs('manager', deleteStage, 'empty', 'first')
  await callAs('manager', deletePipeline, 'empty')
})

test('cards of somebody who has left hold no stage', () => {
  const [former] = demo.find(Users, { username: 'former' })
  callAs('demo', 'addPipe', { _id: 'empty', pipe: 'Empty' })
  const card = WidgetRecord.parse({ ...widget, conditions: [{ pipe: 'empty' }] })
  // Written straight into the table, since he can no longer make a card himself.
  demo.transaction(() => demo.insert(Widgets, { ...card, userId: former!._id }))
  callAs('manager', 'deletePipeline', 'empty')
  expect(demo.find(Widgets)).toEqual([])
})

// The first two pass as cards but name a place that checkPlaces does not find among the pipelines
// of deals. The other two are refused for the card itself.
test.each([
  ['a pipeline of projects', { conditions: [{ pipe: 'fitting' }] }, TolvanErrorReasons.noObjectFound],
  [
    'a stage of another pipeline',
    { conditions: [{ pipe: 'sales', line: 'samples' }] },
    TolvanErrorReasons.noObjectFound,
  ],
  ['no stage to have passed', { analyticType: 'leadOffer' }, TolvanErrorReasons.invalidObject],
  ['no name', { name: ' ' }, TolvanErrorReasons.invalidObject],
])('a card with %s is refused', (_, fields, error) => {
  expect(() => callAs('demo', 'add.widget', { ...widget, ...fields })).toThrow(expect.objectContaining({ error }))
})

test('nobody reaches the card of a colleague, or makes one without being an administrator', async () => {
  await callAs('demo', 'add.widget', widget)
  const query = { dateInterval: { start: new Date(), end: new Date() } }
  // The refusal is the same as for an id that does not exist, so it does not give away that a
  // colleague has such a card.
  expect(() => publishTo('manager', 'widgetFigures', 'open', query)).toThrow(
    expect.objectContaining({ error: TolvanErrorReasons.noObjectFound }),
  )
  expect(() => callAs('manager', 'add.widget', { ...widget, _id: 'other' })).toThrow(
    expect.objectContaining({ error: TolvanErrorReasons.notRootUser }),
  )
})
