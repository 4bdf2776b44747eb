/*
 * Builds the board of a pipeline and saves the order of its stages, for deals and projects alike.
 * `boardOf` checks the rights, reads the open records that fit, groups them by stage, then derives
 * both the cards and the totals from the same groups. Totals cover all records of a stage, while
 * its cards are cut to `mostCards`. `orderStages` works on the pipeline record alone and leaves
 * deals and projects untouched.
 */
import { type Kind, Pipelines, PlanningPipelines } from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { type RecordOf, recordTables } from 'backend/platform/recordTables'
import type { Document } from 'live/selector'
import { isHidden } from 'model/accounts/rights'
import type { PlanningPipelineRecord } from 'model/deals/pipelines'
import { roundToTwo } from 'model/platform/prices'
import { type BoardStage, mostCards } from 'model/record/boards'
import type { Search } from 'model/record/criteria'
import { recordKinds } from 'model/record/recordKinds'
import type { StagedKind } from 'model/record/staged'
import type { BoardCard } from 'model/record/stagedRows'
import { type RecordList, rowsOf } from './lists'
import { paidAndOwed, paidByProject } from './payments'
import { searchTest } from './search'

export const pipelinesOf = { deal: Pipelines, project: PlanningPipelines } as unknown as Record<
  StagedKind,
  Kind<PlanningPipelineRecord>
>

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
  const { module } = recordKinds[kind]
  const hides = (field: string) => isHidden(me.rights, module, field)
  // The columns themselves would tell the pipeline, stage and open status, so whoever may not see
  // one of these gets no board at all.
  if (!me.needs(module, 'show').can(module, 'board') || ['pipe', 'line', 'status'].some(hides)) throw forbidden()

  // A leftover `status` or `currency` from the search panel could contradict `isOf` below and
  // empty the board.
  const asked = Object.fromEntries(Object.entries(search ?? {}).filter(([key]) => !ofBoard.includes(key))) as Search
  const fits = searchTest(me, kind, asked)
  const own = me.tenant.currency
  // A missing status counts as open and a missing currency as the tenant's own. The person
  // `'none'` stands for no choice, so records of all people pass.
  const isOf = (record: RecordOf[StagedKind]) =>
    record.pipe === pipeline &&
    (record.status ?? null) === null &&
    (record.currency ?? own) === currency &&
    (person === 'none' || record.responsibleUser === person)
  const only = (document: Document) => isOf(document as RecordOf[StagedKind]) && (!fits || fits(document))
  // No limit here, as the counts and sums need the records beyond `mostCards` too.
  const found = me.page(recordTables[kind], { sort: { index: 1 }, only }, 0, Number.POSITIVE_INFINITY)

  const stages = byStage(found as RecordOf[StagedKind][])
  const paid = paidByProject(me)
  const owed = (record: RecordOf[StagedKind]) => paidAndOwed(record.budget, paid.get(projectOf(record)), currency).debt
  // A hidden budget or debt is left out of the stage altogether, since a zero would read as a real
  // amount.
  return {
    board_cards: rowsOf(
      me,
      list,
      [...stages.values()].flatMap(cards => inOrder(cards).slice(0, mostCards)) as RecordOf[Name][],
    ),
    board_stages: [...stages].map(([_id, records]) => ({
      _id,
      count: records.length,
      ...(!hides('budget') && { budget: sum(records.map(({ budget }) => budget)) }),
      // Who has paid too much does not lower what others owe.
      ...(!hides('debt') && { debt: sum(records.map(record => Math.max(0, owed(record)))) }),
    })),
  }
}

/**
 * Stages come in the order of their first record, and one without records is missing from the
 * result.
 */
function byStage(records: RecordOf[StagedKind][]) {
  const stages = new Map<string, RecordOf[StagedKind][]>()
  for (const record of records) {
    const others = stages.get(record.line)
    if (others) others.push(record)
    else stages.set(record.line, [record])
  }
  return stages
}

/**
 * Payments are kept by project, so a deal is looked up by the project it led to. Only deals have a
 * `leadname`.
 */
const projectOf = (record: RecordOf[StagedKind]) => ('leadname' in record ? (record.project_id ?? '') : record._id)
/**
 * Rounds once, after adding: 0.1 and 0.2 give 0.30000000000000004, which becomes 0.3. No amounts
 * give 0.
 */
const sum = (amounts: number[]) => roundToTwo(amounts.reduce((sum, amount) => sum + amount, 0))

interface Placed extends Document {
  index?: number
}
const placeOf = ({ index = Number.POSITIVE_INFINITY }: Placed) => index

/** One without a place stands at the end. */
const inOrder = <Card extends Placed>(cards: Card[]) =>
  cards.every(({ index }) => index !== undefined) ? cards : cards.toSorted((a, b) => (placeOf(a) < placeOf(b) ? -1 : 1))

/** Nothing but the order: others may have renamed a stage or added one meanwhile. */
export function orderStages(me: Me, kind: StagedKind, pipeline: string, order: readonly string[]): true {
  const table = pipelinesOf[kind]
  const { lines } = me.needs('settings', 'show').wants(table, pipeline)
  // Sorting is stable, so stages that the sender did not name keep their present order behind the
  // named ones. With a, b, c, d stored and `['c', 'a']` sent, the result is c, a, b, d. An id that
  // the pipeline does not have adds nothing.
  const places = new Map(order.map((id, place) => [id, place]))
  const sorted = lines
    .toSorted((a, b) => a.index - b.index)
    .toSorted((a, b) => (places.get(a._id) ?? lines.length) - (places.get(b._id) ?? lines.length))
  const indexes = new Map(sorted.map(({ _id }, place) => [_id, place + 1]))
  // The array keeps its sequence and only `index` changes, counted from 1. The lookup cannot miss,
  // because `indexes` was made from these same lines.
  return me.change(table, pipeline, { lines: lines.map(line => ({ ...line, index: indexes.get(line._id)! })) })
}
