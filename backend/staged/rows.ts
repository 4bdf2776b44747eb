/*
 * Turns a deal or project into the cells of a list row or of a board card. Both take customers
 * from `customersOf` and sums from `moneyOf`, and reach other records through `names`. Cells
 * without a value, or that the person may not know, stay undefined. The order that puts open
 * records first is defined here too.
 */
import { Incomes } from 'backend/finance/kinds'
import { pipelineTables } from 'backend/platform/recordTables'
import { FailReasons } from 'backend/record/kinds'
import { orderBy } from 'backend/record/lists'
import { canOwe } from 'backend/record/payments'
import { commonCells, type Names, shortened } from 'backend/record/rows'
import { Tasks } from 'backend/tasks/kinds'
import type { DealRecord } from 'model/deals/deals'
import { owedOf, sumsOf } from 'model/finance/money'
import type { ProjectRecord } from 'model/projects/projects'
import type { StagedKind } from 'model/record/recordKinds'
import { type BoardCard, openFirst, type StagedRow } from 'model/staged/rows'

/**
 * Serves both kinds at once, so any field but the id may be missing: it may belong to the other
 * kind or be absent from the record.
 */
type Seen = Partial<DealRecord & ProjectRecord> & { _id: string }

/** What the lists of deals and projects say of a record. */
export function stagedCells(kind: StagedKind, record: Seen, names: Names): StagedRow {
  // The stage's name is found by the stage's own id among the lines of all pipelines, without
  // asking `pipe`; the first pipeline that has the stage gives it.
  const { budget, voen, status, endDay, line, currency } = record
  const { contactPhone, companyPhone, ...customers } = customersOf(record, names)
  return {
    ...commonCells(record, names),
    ...customers,
    contactPhone,
    companyPhone,
    budget,
    voen,
    status,
    endDay,
    fail_desc: shortened(record.fail_desc),
    ...moneyOf(kind, record, names),
    currency: names.currency(currency)?.name,
    line: line && names.all(pipelineTables[kind], 'lines._id', line)[0]?.lines.find(({ _id }) => _id === line)?.name,
    date: kind === 'deal' ? record.date : record.endDate,
    fail_reason: names.of(FailReasons, record.fail_reason)?.name,
  }
}

/** What is open has no last day yet. */
export const openFirstOrder = {
  fields: ['status', 'endDay'],
  sort: orderBy('endDay', -1),
  names: { version: 0, variant: openFirst, of: (day: unknown) => day ?? Number.POSITIVE_INFINITY },
}

/** What its card on a board says. */
export function cardCells(kind: StagedKind, record: Seen, names: Names): BoardCard {
  // `since` takes the last period in the present stage. A deal that went from meeting to samples
  // and back counts from its second arrival in meeting.
  const { _id, line = '', lineDates = [], budget } = record
  // A card carries one phone of each customer; the empty defaults make that undefined where there
  // is none.
  const { contactPhone = [], companyPhone = [], ...customers } = customersOf(record, names)
  const { tagIds, responsibleUser, responsibleUserId } = commonCells(record, names)
  const { debt } = moneyOf(kind, record, names)
  // Undefined means that tasks are not shown to this person, an empty list that none is open.
  const tasks = names.shows('tasks') ? names.all(Tasks, kind === 'deal' ? 'lead_id' : 'project_id', _id) : undefined
  return {
    _id,
    line,
    budget,
    debt,
    tagIds,
    responsibleUser,
    responsibleUserId,
    started: record.started,
    startDate: record.startDate,
    endDate: record.endDate,
    hasProject: kind === 'deal' ? !!record.project_id : undefined,
    ...customers,
    contactPhone: contactPhone[0],
    companyPhone: companyPhone[0],
    percent: kind === 'deal' ? record.lead_perc : record.project_perc,
    since: lineDates.findLast(period => period.line_id === line)?.sDate,
    tasks: tasks?.filter(({ done }) => !done).map(({ deadline }) => deadline),
  }
}

/**
 * If `seen` gives no customer, his name, id and phones are all undefined; a customer without
 * phones still has his name and id.
 */
function customersOf(record: Seen, names: Names) {
  const contact = names.seen('contact', record.contacts)
  const company = names.seen('company', record.company)
  return {
    contacts: contact?.contactname,
    contactId: contact?._id,
    contactPhone: contact?.phones?.map(({ number }) => number),
    company: company?.companyname,
    companyId: company?._id,
    companyPhone: company?.phones?.map(({ number }) => number),
  }
}

/** A deal is paid for through the project that was made from it. */
function moneyOf(kind: StagedKind, record: Seen, names: Names) {
  const { _id, project_id, budget = 0, currency } = record
  const project = kind === 'deal' ? project_id : _id
  // A deal without a project has no incomes, so it counts as paid with 0.
  const incomes = project ? names.all(Incomes, 'project', project) : []
  // Only payments in the record's own currency count: with 300 EUR and 200 USD received, a project
  // in EUR has 300 paid.
  const paid = sumsOf(incomes)[names.currency(currency)?._id ?? ''] ?? 0
  // `paid` and `debt` are asked for one by one, as a person may know one without the other. For
  // `paid`, undefined means not told, while 0 means that nothing has come in.
  const module = kind === 'deal' ? 'deals' : 'projects'
  return {
    paid: names.knows(module, 'paid') ? paid : undefined,
    debt: names.knows(module, 'debt') && canOwe(kind, record) ? owedOf(budget, paid) : undefined,
  }
}
