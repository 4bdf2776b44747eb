/*
 * Builds what a pipeline board shows: for each stage its first cards, with the count and sums of
 * all its records. One way in reads the open records of one pipeline and may hand that work to
 * `me.shared`; the other groups whatever a search finds, open or closed. Both check the person's
 * rights first, pass lists of records per stage through `summed` and let `drawn` make the cards.
 * Besides this, a new order of the stages can be stored.
 */
import type { Kind } from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { pipelineTables, type RecordOf, recordTables } from 'backend/platform/recordTables'
import { outdated, type RecordTest } from 'backend/record/comparisons'
import type { RecordList } from 'backend/record/lists'
import { paidByProject } from 'backend/record/payments'
import { rowsOf } from 'backend/record/rows'
import { askedOf } from 'backend/record/search'
import { isHidden } from 'model/accounts/rights'
import { owedOf } from 'model/finance/money'
import { sumOf } from 'model/platform/prices'
import type { Search } from 'model/record/criteria'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { type BoardStage, mostCards } from 'model/staged/boards'
import type { BoardCard } from 'model/staged/rows'
import { byIndex } from 'model/staged/staged'

/** On a board, these are chosen beside the search panel or by the columns. */
const ofBoard = ['lead_pipeline', 'project_pipeline', 'lead_line', 'status', 'fail_reason', 'currency']

/** The open deals or projects of a pipeline, stage by stage in the order of their cards. */
export function boardOf<Name extends StagedKind, Card extends BoardCard>(
  me: Me,
  list: RecordList<Name, Card>,
  pipeline: string,
  person: string,
  search: Search,
  currency: string,
): { board_cards: Card[]; board_stages: BoardStage[] } {
  const { kind } = list
  mustSeeBoard(me, kind)
  // 'none' stands for no choice of person. With a choice, the cards that come back would tell who
  // is responsible, so it takes the right to see that field.
  if (person !== 'none' && isHidden(me.rights, recordKinds[kind].module, 'responsibleUser')) throw outdated()
  // What the board decides itself is dropped: a search for `status` and `budget` goes on with
  // `budget` alone.
  const asked = Object.fromEntries(Object.entries(search ?? {}).filter(([key]) => !ofBoard.includes(key))) as Search
  const { test, name } = askedOf(me, kind, asked)
  const work = () => stagesOf(me, kind, pipeline, person, test, currency)
  // A search that goes by other records, such as tasks, finds something else for each person.
  const stages = name
    ? me.shared(recordTables[kind] as Kind<Staged>, JSON.stringify(['board', pipeline, person, currency, name]), work)
    : work()
  return drawn(me, list, stages)
}

/** Records that somebody has counted, open or closed, in the stages where they stand or stood at the end. */
export function countedBoard<Name extends StagedKind, Card extends BoardCard>(
  me: Me,
  list: RecordList<Name, Card>,
  search: Search,
  pipeline: string,
  currency: string,
) {
  const { kind } = list
  mustSeeBoard(me, kind)
  const { test } = askedOf(me, kind, search)
  const records = me.find(recordTables[kind] as Kind<Staged>, record => !test || test(record))
  // Without a chosen pipeline the records decide which one is drawn. A pipeline that is not found
  // gives a board without stages.
  const { lines = [] } = me.get(pipelineTables[kind], pipeline || firstOf(me, kind, records)) ?? {}
  // `filter` makes a new array, so sorting it in place leaves `records` as it was. Records in
  // stages of other pipelines are not drawn.
  const stages = lines.map(({ _id }) => ({ _id, records: records.filter(({ line }) => line === _id).sort(byPlace) }))
  return drawn(me, list, summed(me, kind, stages, currency))
}

/** The first pipeline where any of them stands. */
function firstOf(me: Me, kind: StagedKind, records: readonly Staged[]): string {
  const used = new Set(records.map(({ pipe }) => pipe))
  const pipelines = me.find(pipelineTables[kind], {}, { sort: { index: 1 } })
  // If no record stands in any pipeline, the first by index is taken, and an empty id if there is
  // none at all.
  return (pipelines.find(({ _id }) => used.has(_id)) ?? pipelines[0])?._id ?? ''
}

function mustSeeBoard(me: Me, kind: StagedKind) {
  const { module } = recordKinds[kind]
  const hides = (field: string) => isHidden(me.rights, module, field)
  // The columns give away pipeline, stage and status, so whoever may not see one of the three gets
  // no board at all.
  if (!me.needs(module, 'show').can(module, 'board') || ['pipe', 'line', 'status'].some(hides)) throw forbidden()
}

/**
 * Cards go out as one flat list in the order of the stages; `first` is taken out of each stage so
 * that no whole record leaves with it.
 */
const drawn = <Name extends StagedKind, Card extends BoardCard>(
  me: Me,
  list: RecordList<Name, Card>,
  stages: readonly Stage[],
): { board_cards: Card[]; board_stages: BoardStage[] } => ({
  board_cards: rowsOf(me, list, stages.flatMap(({ first }) => first) as RecordOf[Name][]),
  board_stages: stages.map(({ first, ...stage }) => stage),
})

interface Stage extends BoardStage {
  /** Those that are drawn. */
  first: Staged[]
}

function stagesOf(
  me: Me,
  kind: StagedKind,
  pipeline: string,
  person: string,
  fits: RecordTest | undefined,
  currency: string,
): Stage[] {
  // A record that names no currency counts as one in the tenant's own.
  const own = me.tenant.currency
  const isMeant = (record: Staged) =>
    record.pipe === pipeline && (person === 'none' || record.responsibleUser === person) && (!fits || fits(record))
  const { lines = [] } = me.get(pipelineTables[kind], pipeline) ?? {}
  const stages = lines.map(({ _id }) => {
    const records: Staged[] = []
    // Amounts in different currencies cannot be added up, so the others are only counted. On a
    // board in EUR, one record in EUR and two in USD give one card and `{ USD: 2 }`.
    const elsewhere: Record<string, number> = {}
    for (const record of me.lookUp(recordTables[kind] as Kind<Staged>, 'openIn', _id).filter(isMeant)) {
      const { currency: its = own } = record
      if (its === currency) records.push(record)
      else elsewhere[its] = (elsewhere[its] ?? 0) + 1
    }
    return { _id, records: records.sort(byPlace), elsewhere }
  })
  return summed(me, kind, stages, currency)
}

/**
 * Count and sums cover all records of a stage, although at most `mostCards` of them are drawn. A
 * hidden sum is left out, not sent as zero. Where two projects owe 70 and -30, the debt is 70, not
 * 40.
 */
function summed(
  me: Me,
  kind: StagedKind,
  stages: readonly (Pick<Stage, '_id' | 'elsewhere'> & { records: Staged[] })[],
  currency: string,
): Stage[] {
  const hides = (field: string) => isHidden(me.rights, recordKinds[kind].module, field)
  // Stays undefined for deals and where debts are hidden, and then no stage gets a `debt`.
  const paid = kind === 'project' && !hides('debt') ? paidByProject(me) : undefined
  const owed = ({ _id, budget }: Staged) => owedOf(budget, paid?.get(_id)?.[currency] ?? 0)
  return stages.map(({ records, ...stage }) => ({
    ...stage,
    first: records.slice(0, mostCards),
    count: records.length,
    ...(!hides('budget') && { budget: sumOf(records.map(({ budget }) => budget)) }),
    // Who has paid too much does not lower what others owe.
    ...(paid && { debt: sumOf(records.map(record => Math.max(0, owed(record)))) }),
  }))
}

type Staged = RecordOf[StagedKind]

/** One without a place stands at the end. */
const placeOf = ({ index = Number.MAX_VALUE }: Staged) => index
/**
 * Equal places, also two missing ones, give a difference of 0, and then the id decides, so the
 * order is the same each time.
 */
const byPlace = (a: Staged, b: Staged) => placeOf(a) - placeOf(b) || (a._id < b._id ? -1 : 1)

/** Nothing but the order: others may have renamed a stage or added one meanwhile. */
export function orderStages(me: Me, kind: StagedKind, pipeline: string, order: readonly string[]): true {
  const table = pipelineTables[kind]
  const { lines } = me.needs('settings', 'show').wants(table, pipeline)
  // Stages that `order` does not name go behind the named ones and keep their present order,
  // because the second sort is stable. With a, b, c, d and the order c, a, the result is c, a, b,
  // d. Ids that are no longer there match no stage.
  const places = new Map(order.map((id, index) => [id, index]))
  const sorted = lines
    .toSorted(byIndex)
    .toSorted((a, b) => (places.get(a._id) ?? lines.length) - (places.get(b._id) ?? lines.length))
  const indexes = new Map(sorted.map(({ _id }, index) => [_id, index + 1]))
  // The array itself keeps its order; only `index` changes, counted from 1. Each line is in
  // `sorted`, so its index is found.
  return me.change(table, pipeline, { lines: lines.map(line => ({ ...line, index: indexes.get(line._id)! })) })
}
