import { Journal } from 'backend/activity/kinds'
import type { Kind } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { pipelineTables, recordTables } from 'backend/platform/recordTables'
import { mustEdit, taxNumberOf } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { sentBefore } from 'backend/record/newRecords'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { visiblePart } from 'model/accounts/rights'
import type { DealRecord } from 'model/deals/deals'
import type { PlanningPipelineRecord } from 'model/deals/pipelines'
import type { JournalAction } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { enteredAt, leftAt } from 'model/staged/staged'

/** What deals and projects have in common. */
type Staged = Omit<DealRecord, 'leadname' | 'date'> & { started?: boolean }

const facts = {
  deal: { type: 'lead', won: 'lead_comp', failed: 'lead_fail', reopened: 'lead_status_back' },
  project: { type: 'project', won: 'project_comp', failed: 'project_fail', reopened: 'project_status_back' },
} as const

const tableOf = (kind: StagedKind): Kind<Staged> => recordTables[kind]

interface Move {
  /** The pipeline that the stage belongs to; left out: where the record stands already. */
  pipe?: string
  /** The stage that the person saw it in. */
  from?: string
  /** The cards of the stage as he put them, the moved one among them; left out: it goes to the end. */
  order?: string[]
}

/** Into another stage, or to another place in the same one. */
export function moveTo(me: Me, kind: StagedKind, id: string, line: string, { pipe, from, order }: Move = {}): true {
  mustEdit(me, kind, 'line')
  const before = mustBeOpen(me, kind, id)
  const isMoved = line !== before.line
  if (!isMoved && !order) return true
  if (isMoved && from !== undefined && from !== before.line) throw new CallError(TolvanErrorReasons.movedMeanwhile)
  if (isMoved) mustBeStarted(kind, before)

  const target = stageIn(me, kind, pipe ?? before.pipe, line)
  place(me, kind, id, line, order)
  if (!isMoved) return true
  const left = stageIn(me, kind, before.pipe, before.line, true)
  me.change(tableOf(kind), id, {
    pipe: target.pipeline._id,
    line,
    lineDates: enteredAt(before.lineDates, line, new Date()),
  })
  happened(me, {
    type: facts[kind].type,
    action: before.pipe === target.pipeline._id ? 'change_stage' : 'change_pipeline',
    record: before,
    last_pipe: left.pipeline?.pipe,
    new_pipe: target.pipeline.pipe,
    last_line: left.stage?.name,
    new_line: target.stage.name,
  })
  return true
}

type Outcome =
  /** It is won, or completed. */
  { status: true; endDay: Date } | { status: false; fail_reason: string; fail_desc: string }

/** Ends it. Whoever comes second is told what has happened meanwhile. */
export function close(me: Me, kind: StagedKind, id: string, outcome: Outcome): true {
  mustEdit(me, kind, 'status')
  const action = facts[kind][outcome.status ? 'won' : 'failed']
  if (isRepeated(me, me.wants(tableOf(kind), id), outcome, action)) return true
  const before = mustBeOpen(me, kind, id)
  mustBeStarted(kind, before)
  checkLinks(me, tableOf(kind), outcome)
  const endDay = outcome.status ? outcome.endDay : new Date()
  me.change(tableOf(kind), id, { ...outcome, endDay, lineDates: leftAt(before.lineDates, endDay) })
  happened(me, { type: facts[kind].type, action, record: before })
  return true
}

/** Says more exactly why something failed. */
export function changeFailure(me: Me, kind: StagedKind, id: string, fail_reason: string, fail_desc: string): true {
  mustEdit(me, kind, 'status')
  const record = me.wants(tableOf(kind), id)
  if (record.status !== false) throw otherwise(record)
  checkLinks(me, tableOf(kind), { fail_reason }, record)
  me.change(tableOf(kind), id, { fail_reason, fail_desc })
  happened(me, { type: facts[kind].type, action: 'edit', record })
  return true
}

/** Opens it again in the stage where it ended; `seen` is the status that the person wants to take back. */
export function reopen(me: Me, kind: StagedKind, id: string, seen: boolean): true {
  mustEdit(me, kind, 'status')
  const record = me.wants(tableOf(kind), id)
  if (record.status !== seen) throw otherwise(record)
  me.change(tableOf(kind), id, {
    status: null,
    endDay: undefined,
    fail_reason: undefined,
    fail_desc: undefined,
    formerEndDay: record.status ? record.endDay : record.formerEndDay,
    lineDates: enteredAt(record.lineDates, record.line, new Date()),
    index: lastIndex(me, kind, record.line),
  })
  happened(me, { type: facts[kind].type, action: facts[kind].reopened, record })
  return true
}

interface NewForm {
  _id: string
  line: string
  customFields: DealRecord['customFields']
  createdAt?: Date
  company?: string
  voen?: string
}

/**
 * What the form for a new record cannot say by itself. When it is sent again, the record keeps its place; nothing where
 * that has been closed since: it keeps all that it was closed with. A visitor cannot choose another stage: for him any
 * will do.
 */
export function begun(me: Me, kind: StagedKind, form: NewForm, isOfVisitor = false) {
  const { _id, line, customFields, createdAt, company = '', voen } = form
  const known = me.table(tableOf(kind)).get(_id)
  if (known && known.status !== null && sentBefore(me, tableOf(kind), _id)) return undefined
  const { pipe, lineDates, index } = known?.line === line ? known : firstPlace(me, kind, line, isOfVisitor)
  return {
    pipe,
    lineDates,
    index,
    customFields: visiblePart(me.rights, recordKinds[kind].module, { customFields }).customFields,
    // Only root dates a record back.
    createdAt: me.isRoot ? createdAt : undefined,
    voen: voen || taxNumberOf(me, company),
  }
}

/** Where a new record begins: at the end of a stage that takes new ones. */
export function firstPlace(me: Me, kind: StagedKind, line: string, mayBeArchived = false) {
  const [pipeline] = me.lookUp(pipelineTables[kind], 'lines._id', line)
  if (!pipeline || !mayBeArchived) stageIn(me, kind, pipeline?._id ?? '', line)
  return { pipe: pipeline!._id, line, lineDates: enteredAt([], line, new Date()), index: lastIndex(me, kind, line) }
}

/** What is closed keeps all that it was closed with. */
export function mustBeOpen(me: Me, kind: StagedKind, id: string) {
  const record = me.wants(tableOf(kind), id)
  if (record.status !== null) throw otherwise(record)
  return record
}

/** Whose answer got lost on the way sends the same again, and is not told that somebody was faster. */
function isRepeated(me: Me, record: Staged, outcome: Outcome, action: JournalAction) {
  const [latest] = me.entries(Journal).newest({ key: record._id }, 0, 1)
  return latest?.action === action && latest.action_user === me.id && isSame({ ...record, ...outcome }, record)
}

/** Says how it stands now, to somebody who still saw it otherwise. */
function otherwise({ status }: Staged) {
  const { alreadyOpen, alreadyWon, alreadyFailed } = TolvanErrorReasons
  return new CallError(status === null ? alreadyOpen : status ? alreadyWon : alreadyFailed)
}

function mustBeStarted(kind: StagedKind, { started }: Staged) {
  if (kind === 'project' && !started) throw new CallError(TolvanErrorReasons.mustBeStarted)
}

// Stages

type Found = { pipeline: PlanningPipelineRecord; stage: PlanningPipelineRecord['lines'][number] }

/** A stage of this very pipeline that takes records. For the journal one that is `left` may be gone. */
function stageIn(me: Me, kind: StagedKind, pipe: string, line: string): Found
function stageIn(me: Me, kind: StagedKind, pipe: string, line: string, isLeft: true): Partial<Found>
function stageIn(me: Me, kind: StagedKind, pipe: string, line: string, isLeft = false): Partial<Found> {
  const pipeline = me.get(pipelineTables[kind], pipe)
  const stage = pipeline?.lines.find(({ _id }) => _id === line)
  if (!isLeft && (!stage || stage.archive || pipeline?.archive))
    throw new CallError(TolvanErrorReasons.noObjectFound, 'line')
  return { pipeline, stage }
}

// The order of cards, which colleagues share: those that somebody does not see keep their neighbours

const cardsIn = (me: Me, kind: StagedKind, line: string) => me.table(tableOf(kind)).lookUp('openIn', line)

const lastIndex = (me: Me, kind: StagedKind, line: string) =>
  cardsIn(me, kind, line).reduce((last, { index = 0 }) => Math.max(last, index), 0) + 1

/** Right behind the card that stands above it now; only where no number is left between two, all are numbered anew. */
function place(me: Me, kind: StagedKind, id: string, line: string, order: string[] = []) {
  const table = tableOf(kind)
  const at = order.indexOf(id)
  if (at < 0) return void me.change(table, id, { index: lastIndex(me, kind, line) })

  const cards = cardsIn(me, kind, line)
    .filter(({ _id }) => _id !== id)
    .sort((a, b) => (a.index ?? Infinity) - (b.index ?? Infinity))
  const places = new Map(cards.map(({ _id }, index) => [_id, index]))
  const above = order.slice(0, at).findLast(each => places.has(each))
  const below = order.slice(at + 1).find(each => places.has(each))
  const next = above !== undefined ? places.get(above)! + 1 : (places.get(below ?? '') ?? cards.length)

  const low = next === 0 ? 0 : (cards[next - 1]!.index ?? Infinity)
  const high = next === cards.length ? low + 2 : (cards[next]!.index ?? Infinity)
  const index = (low + high) / 2
  if (low < index && index < high) return void me.change(table, id, { index })

  const { database } = me.backend.store
  const inOrder = cards.toSpliced(next, 0, me.wants(table, id))
  for (const [index, card] of inOrder.entries()) database.put(me.table(table), { ...card, index: index + 1 })
}
