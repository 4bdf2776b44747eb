import { takeFiles } from 'backend/files/attachments'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { Projects } from 'backend/projects/kinds'
import { tellEdit } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { mergedChanges } from 'backend/record/mergedChanges'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { close } from 'backend/staged/staged'
import { CallError } from 'live/CallError'
import { editablePart } from 'model/accounts/rights'
import { ExpenseRecord, IncomeRecord } from 'model/finance/finance'
import type { NewExpense, NewIncome } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { recordKinds } from 'model/record/recordKinds'
import { Expenses, Incomes } from './kinds'

type Money = ExpenseRecord & IncomeRecord

/** The two differ in little more than their place. */
export const tableOf = (kind: MoneyKind) => (kind === 'expense' ? Expenses : Incomes) as typeof Expenses

/**
 * Books an expense, also as a part of another rule, such as the purchase of a new product: all of it is stored or nothing.
 * The same one again, perhaps with corrections, is still one.
 */
export function addExpense(me: Me, typed: NewExpense & Pick<ExpenseRecord, 'product'>): true {
  add(me, 'expense', clean(ExpenseRecord, { ...typed, ...ofProject(me, typed.project), author: me.id }))
  return true
}

/** What only our own rules say of an income. */
type ByServer = Pick<IncomeRecord, 'contact' | 'company' | 'pulpalPaymentResult'>

/**
 * Books an income. One of a project is a payment, unless the form says that it is a plain income; it may complete the
 * project, or neither happens.
 */
export function addIncome(me: Me, { complete, ...typed }: NewIncome & Partial<ByServer>): true {
  const { project } = typed
  const income = clean(IncomeRecord, {
    ...typed,
    ...ofProject(me, project),
    // Whoever sees the project sees what was paid for it.
    ...(project ? { groupId: 'none' } : { type: 'income' }),
    author: me.id,
  })
  const taken = add(me, 'income', income, { complete })
  const isCompleted = complete && project && taken.has('complete')
  return !isCompleted || close(me, 'project', project, { status: true, endDay: new Date() })
}

/** The sums of a project never mix currencies: all of its money is in that of the project. */
function ofProject(me: Me, id: string | undefined): { currency?: string } {
  if (!id) return {}
  const project = seenRecord(me, 'project', id)
  if (!project) throw new CallError(TolvanErrorReasons.noObjectFound)
  return project.currency ? { currency: project.currency } : {}
}

/** Tells which fields count, as `store` does; `linked` is what the form says besides those of the record. */
function add(me: Me, kind: MoneyKind, record: ExpenseRecord | IncomeRecord, linked: object = {}): ReadonlySet<string> {
  const table = tableOf(kind)
  const before = me.needs(recordKinds[kind].module, 'add').table(table).get(record._id)
  const taken = store(me, table, record as Money, linked)
  const stored = me.wants(table, record._id)
  takeFiles(me, table, before, stored)
  if (before) return taken
  happened(me, { type: kind, action: 'add', record: stored })
  const project = (stored as Money).type === 'payment' && me.get(Projects, stored.project ?? '')
  if (project) happened(me, { type: 'project', action: 'new_payment', record: project })
  return taken
}

/** Changes the fields that the person sees; of lists, what others have added since he `saw` them stays. */
export function editMoney(
  me: Me,
  kind: MoneyKind,
  id: string,
  changes: Partial<Money>,
  saw: Partial<Money> = {},
): true {
  const { module } = recordKinds[kind]
  const table = tableOf(kind)
  const before = me.needs(module, 'edit').wants(table, id)
  const merged: Partial<Money> = mergedChanges({ ...before }, { ...saw }, withTags(me, { ...changes }))
  const allowed = editablePart(me.rights, module, merged)
  if (before.project) delete allowed.currency
  if (before.project && kind === 'income') delete allowed.groupId
  checkLinks(me, table, allowed, before)
  takeFiles(me, table, before, { ...before, ...allowed })
  me.change(table, id, allowed)
  return tellEdit(me, kind, before)
}
