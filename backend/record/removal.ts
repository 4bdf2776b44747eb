import { Journal, Notes } from 'backend/activity/kinds'
import { Deals, Offers, Papers } from 'backend/deals/kinds'
import { removeWithFiles } from 'backend/files/attachments'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { type Guarded, isOfGroup, type Kind } from 'backend/platform/kinds'
import { takeOutEverywhere } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { lastGroupOf } from 'backend/platform/visibility'
import { Tasks } from 'backend/tasks/kinds'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import type { Owned } from 'model/activity/notes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { type CustomerKind, nameOf, type RecordKind, recordKinds, typeOf } from 'model/record/recordKinds'
import { keepName } from './former'
import { keepCustomers } from './formerCustomers'
import { happened } from './happened'
import { hasMoney } from './payments'

/** One record, or a refusal when the person does not see it. */
export function removeRecord(me: Me, record: RecordKind, id: string): true {
  if (removeRecords(me, record, [id]) === 0) throw new CallError(TolvanErrorReasons.noObjectFound)
  return true
}

/**
 * Deletes records with their files and their notes, which are read nowhere else, and takes them out of all that names
 * them. The journal tells of it. Gives back how many there were.
 */
export function removeRecords(me: Me, record: RecordKind, ids: string[]): number {
  const facts = recordKinds[record]
  const table: Kind<Document> = recordTables[record]
  me.needs(facts.module, 'delete')
  const found = [...new Set(ids)].flatMap(id => me.get(table, id) ?? [])
  keepPayments(me, record, found)
  tellOf(me, record, found)
  for (const document of found) {
    closeJournal(me, document)
    if ('ownerField' in facts) {
      for (const note of me.lookUp(Notes, facts.ownerField, document._id)) removeWithFiles(me, Notes, note)
      leaveTasks(me, facts.ownerField, document)
    }
  }
  leavings[record]?.(me, found)
  // Together: a company would be rewritten for each of its people.
  takeOutEverywhere(
    me,
    table,
    found.map(({ _id }) => _id),
  )
  for (const document of found) removeWithFiles(me, table, document)
  return found.length
}

/** What becomes of that which goes with some kinds alone. */
const leavings: Partial<Record<RecordKind, (me: Me, found: Document[]) => void>> = {
  contact: (me, found) => leaveCustomers(me, 'contact', found),
  company: (me, found) => leaveCustomers(me, 'company', found),
  deal: removeOffers,
  project: keepMoneyHidden,
}

/** Papers go on to name them, for whoever saw them. */
function leaveCustomers(me: Me, kind: CustomerKind, customers: Document[]) {
  const isOnPaper = ({ _id }: Document) =>
    ['contactId', 'companyId'].some(field => me.table(Papers).lookUp(field, _id).length > 0)
  for (const customer of customers) if (isOnPaper(customer)) keepName(me, customer)
  keepCustomers(me, kind, customers)
}

/** Whoever may delete a deal need not see them. */
function removeOffers(me: Me, deals: Document[]) {
  const [offers, papers] = [me.table(Offers), me.table(Papers)]
  for (const deal of deals) {
    for (const { _id } of offers.lookUp('lead', deal._id)) me.backend.store.database.remove(offers, _id)
    const paper = papers.get(deal._id)
    if (paper) removeWithFiles(me, Papers, paper)
  }
}

/** The project that a deal is paid through, by the id of either. */
const paidThrough: Partial<Record<RecordKind, (me: Me, id: string) => string | undefined>> = {
  deal: (me, id) => me.table(Deals).get(id)?.project_id,
  project: (me, id) => me.table(Deals).lookUp('project_id', id)[0]?.project_id,
}

/** Without the deal or its project, the customer would owe again what he has paid. */
function keepPayments(me: Me, record: RecordKind, found: Document[]) {
  const paid = found.filter(({ _id }) => {
    const project = paidThrough[record]?.(me, _id)
    return !!project && hasMoney(me, project)
  })
  if (paid.length === 0) return
  const names = paid.map(each => nameOf(record, each))
  throw new CallError(TolvanErrorReasons.changesPast(`${typeOf(record)}.hasMoney`, names))
}

/** Who may read of a record that is gone is told by its last group, also where it was open to all before. */
function closeJournal(me: Me, record: Document) {
  const { _id } = record
  const groupId = lastGroupOf(me, record)
  const journal = me.entries(Journal)
  for (const entry of journal.lookUp(_id)) {
    const subject = entry.place ? entry.main_object : entry.action_object
    if (subject === _id && entry.groupId !== groupId) me.backend.store.database.put(journal, { ...entry, groupId })
  }
}

/** Tasks outlive the record that they hang on, and stay for those whom it was for in the end. */
function leaveTasks(me: Me, ownerField: keyof Owned, { _id, groupId }: Document & Guarded) {
  for (const task of me.table(Tasks).lookUp(ownerField, _id))
    if (task.groupId !== groupId) me.backend.store.database.put(me.table(Tasks), { ...task, groupId })
}

/** What was booked for a project outlives it, and is still not for everybody where that was not. */
function keepMoneyHidden(me: Me, projects: (Document & Guarded)[]) {
  for (const { _id, groupId } of projects.filter(isOfGroup))
    for (const kind of [Expenses, Incomes] as Kind<Document & Guarded>[])
      for (const money of me.table(kind).lookUp('project', _id))
        if (!isOfGroup(money)) me.backend.store.database.put(me.table(kind), { ...money, groupId })
}

/** Customers that go together make one entry. */
function tellOf(me: Me, record: RecordKind, found: Document[]) {
  const type = typeOf(record)
  if (found.length > 1 && (record === 'contact' || record === 'company'))
    happened(me, { type, action: 'bulk_del', records: found })
  else for (const document of found) happened(me, { type, action: 'del', record: document })
}
