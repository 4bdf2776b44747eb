/*
 * Answers the calls and feeds for expenses, incomes and reports. Reading is put together here:
 * rows for lists, totals, suggested names and single pages, each from what the person may see.
 * Writing is handed on to the modules for money, reports, files and removal. Expenses and incomes
 * share the same functions and are told apart by a kind, which also leads to their table and their
 * rights. The two tables at the end tie the public names to these functions.
 */
import { fileOf, forgetFiles } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Currencies } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import { openRecord } from 'backend/record/cards'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { mostSuggestions } from 'backend/record/pickers'
import { removeRecords } from 'backend/record/removal'
import { commonCells, type Names, shortened } from 'backend/record/rows'
import { askedOf } from 'backend/record/search'
import { hasTyped, wordsAt } from 'backend/record/texts'
import { canSeeSums } from 'model/accounts/rights'
import type { ExpenseRecord, IncomeRecord } from 'model/finance/finance'
import {
  type ExpenseRow,
  financeMethods,
  financePublications,
  type IncomeRow,
  type ReportRow,
} from 'model/finance/financeMethods'
import { addTo, type MoneyKind, type Purse, sumsIn } from 'model/finance/money'
import { fold } from 'model/platform/letters'
import type { Search } from 'model/record/criteria'
import { recordKinds } from 'model/record/recordKinds'
import { ExpenseCategories, IncomeCategories, Merchants, Reports } from './kinds'
import { addExpense, addIncome, editMoney, tableOf } from './money'
import { addReport, balanceOf, editReport, takeOutOfReport } from './reports'

// Lists

const moneyCells = (record: Partial<ExpenseRecord | IncomeRecord> & { _id: string }, names: Names) => {
  // The record is partial, so each of these may be missing, and its cell then stays undefined.
  const { name, description, amount, date, currency, report, project, image } = record
  const named = names.of(Projects, project)
  const photo = names.of(Files, image)
  return {
    ...commonCells({ ...record, tagIds: record.tags }, names),
    name,
    description: shortened(description),
    amount,
    date,
    currency: names.of(Currencies, currency)?.name,
    reports: report?.flatMap(id => {
      // A report that is not found is dropped without a gap: of open and closed, someone who is
      // given only open gets a list of one.
      const found = names.of(Reports, id)
      return found ? [{ _id: id, title: found.title }] : []
    }),
    project: named && { _id: named._id, name: named.projectname },
    photo: photo && { _id: photo._id, collection: photo.collection, name: photo.name },
  }
}

const expenseList: RecordList<'expense', ExpenseRow> = {
  kind: 'expense',
  row: (expense, names) => ({
    ...moneyCells(expense, names),
    category: names.of(ExpenseCategories, expense.category)?.name,
    merchant: names.of(Merchants, expense.merchant)?.name,
  }),
}

const incomeList: RecordList<'income', IncomeRow> = {
  kind: 'income',
  row: (income, names) => ({
    ...moneyCells(income, names),
    category: names.of(IncomeCategories, income.category)?.name,
  }),
}

const reportList: RecordList<'report', ReportRow> = {
  kind: 'report',
  row: (report, names) => {
    const { number, title, startDate, endDate, tags } = report
    // The shared cells read the tags under the name tagIds, so they are passed on under that name.
    return { ...commonCells({ ...report, tagIds: tags }, names), number, title, startDate, endDate }
  },
}

/** How many there are of what the person sees, and what they add up to. */
function totalsOf(me: Me, kind: MoneyKind, search: Search) {
  const { module } = recordKinds[kind]
  // The right is asked for before anything is added up, and the search limits the total just as it
  // limits the list.
  const purse = me.needs(module, 'show').total(tableOf(kind), askedOf(me, kind, search), inPurse)
  // The purse keeps its counts apart, so they are added here: 3 in one entry and 2 in another make
  // 5. An empty purse gives 0.
  const count = [...purse.values()].reduce((sum, { count }) => sum + count, 0)
  // The sums stand under the kind with an s, such as expenses. Without the right to amounts the
  // key is missing, while the count is still told.
  return { _id: kind, count, ...(canSeeSums(me.rights, module) && { [`${kind}s`]: sumsIn(purse) }) }
}

/**
 * The start is a function, so that each total begins with its own empty Map and none goes on with
 * the figures of another.
 */
const inPurse = { none: (): Purse => new Map(), add: addTo }

/** Many have the same name, such as a rent that is paid each month. */
const mostLookedAt = 1_000

/** Those that were given last, each once. */
function namesLike(me: Me, kind: MoneyKind, typed: string) {
  const only = hasTyped([wordsAt('name')], typed)
  // Suggestions come while somebody types, so a missing right gives an empty list here and no
  // error.
  if (!only || !me.can(recordKinds[kind].module, 'show')) return []
  const found = new Map<string, { _id: string; name: string }>()
  for (const { _id, name } of me.page(tableOf(kind), { sort: { createdAt: -1 }, only }, 0, mostLookedAt)) {
    // The records come newest first, so of several names that fold to the same key the latest
    // keeps its id and spelling.
    if (!found.has(fold(name))) found.set(fold(name), { _id, name })
    // Checked after each record, so the loop ends as soon as the list is full and reads no
    // further.
    if (found.size === mostSuggestions) break
  }
  return [...found.values()]
}

/** One record for its page, with the names that stand there. */
function opened(me: Me, kind: MoneyKind, id: string) {
  // Incomes have the same fields, but for the merchant.
  const seen = openRecord(me, kind as 'expense', id)
  // What cannot be opened becomes undefined, which the feeds turn into an empty list.
  if (!seen) return undefined
  const photo = seen.image ? fileOf(me, kind === 'expense' ? 'expense_images' : 'income_images', seen.image) : undefined
  const project = me.get(Projects, seen.project ?? '')
  // The fields after the spread replace the ids in seen, so the order matters. For a project out
  // of sight, project and projectName become undefined while isOfProject stays true; with the
  // spread last, the hidden id would be given out.
  return {
    ...seen,
    report: seen.report?.filter(report => me.get(Reports, report)),
    merchantName: me.get(Merchants, seen.merchant ?? '')?.name,
    project: project?._id,
    isOfProject: !!seen.project,
    projectName: project?.projectname,
    photo: photo && { _id: photo._id, collection: photo.collection, name: photo.name, size: photo.size },
  }
}

export const financeAnswers = answers(financeMethods, {
  addExpense,
  addIncome,
  // What the form showed goes along as saw, so that an edit can tell a report taken out from one
  // that the person never saw.
  editExpense: (me, id, changes, saw) => editMoney(me, 'expense', id, changes, saw),
  editIncome: (me, id, changes, saw) => editMoney(me, 'income', id, changes, saw),
  deleteExpenses: (me, ids) => removeRecords(me, 'expense', ids),
  deleteIncomes: (me, ids) => removeRecords(me, 'income', ids),
  // Asks only to forget the photo: one that a stored expense still names stays until an edit
  // without it is stored.
  removeImageExp: (me, id) => forgetFiles(me, 'expense_images', [id]),
  removeImageInc: (me, id) => forgetFiles(me, 'income_images', [id]),

  // The two lists of ids are joined into one object by kind, so expense and income must not change
  // places.
  addReport: (me, report, expense, income) => addReport(me, report, { expense, income }),
  editReport: (me, id, changes, expense, income, saw) => editReport(me, id, changes, { expense, income }, saw),
  deleteReports: (me, ids) => removeRecords(me, 'report', ids),
  // Takes the records out of the given report, whatever the method name suggests; their other
  // reports stay.
  changeExpensesReport: (me, ids, report) => takeOutOfReport(me, 'expense', ids, report),
  changeIncomesReport: (me, ids, report) => takeOutOfReport(me, 'income', ids, report),
})

/**
 * The order of arguments differs: all.reports gets its search after the offset, the other two
 * lists get it first. pageOf takes it last in each case.
 */
export const financeFeeds = feeds(financePublications, {
  'all.expenses': (me, search, rows, offset, sort) => ({
    expense: pageOf(me, expenseList, rows, offset, sort, search),
  }),
  'all.incomes': (me, search, rows, offset, sort) => ({ income: pageOf(me, incomeList, rows, offset, sort, search) }),
  'all.reports': (me, rows, offset, search, sort) => ({ report: pageOf(me, reportList, rows, offset, sort, search) }),
  expenseCount: (me, search) => ({ expense_count: [totalsOf(me, 'expense', search)] }),
  incomeCount: (me, search) => ({ income_count: [totalsOf(me, 'income', search)] }),
  // Reports have no amounts of their own to add up here, so a count is enough.
  reportCount: (me, search) => ({ report_count: [{ _id: 'report', count: countOf(me, 'report', search) }] }),

  'this.expense': (me, id) => ({ this_expense: atMostOne(opened(me, 'expense', id)) }),
  'this.income': (me, id) => ({ this_income: atMostOne(opened(me, 'income', id)) }),
  'this.report': (me, id) => ({ this_report: atMostOne(openRecord(me, 'report', id)) }),
  'edit.this.report': (me, id) => ({ this_report: atMostOne(openRecord(me.needs('reports', 'edit'), 'report', id)) }),
  // Figures that the person may not see are left out of the balance, so a reader must expect
  // missing keys.
  reportBalance: (me, id) => ({ report_balance: balanceOf(me, id) }),

  expensesByName: (me, typed) => ({ expense_names: namesLike(me, 'expense', typed) }),
  incomesByName: (me, typed) => ({ income_names: namesLike(me, 'income', typed) }),
})
