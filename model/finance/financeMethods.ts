import { FileRecord } from 'model/files/fileRecords'
import { done, method, publication } from 'model/platform/contract'
import { changesOf, Id, record } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { pageArgs, rowNames, Selected } from 'model/record/lists'
import { Typed } from 'model/record/pickers'
import { z } from 'zod'
import { ExpenseRecord, FinanceCount, IncomeRecord, ReportRecord } from './finance'

// What lists show

const ReportName = ReportRecord.pick({ _id: true, title: true })
const ProjectName = record({ _id: Id, name: z.string() })

const moneyRow = {
  _id: Id,
  ...rowNames,
  /** The names of currency and category. */
  currency: z.string().optional(),
  category: z.string().optional(),
  reports: z.array(ReportName).optional(),
  project: ProjectName.optional(),
  /** The receipt. */
  photo: FileRecord.pick({ _id: true, collection: true, name: true }).optional(),
}
const shown = { name: true, description: true, amount: true, date: true, createdAt: true } as const

export const ExpenseRow = ExpenseRecord.pick(shown)
  .partial()
  .extend({ ...moneyRow, merchant: z.string().optional() })
export type ExpenseRow = z.infer<typeof ExpenseRow>
export const IncomeRow = IncomeRecord.pick(shown).partial().extend(moneyRow)
export type IncomeRow = z.infer<typeof IncomeRow>

export const ReportRow = ReportRecord.pick({
  number: true,
  title: true,
  startDate: true,
  endDate: true,
  createdAt: true,
})
  .partial()
  .extend({ _id: Id, ...rowNames })
export type ReportRow = z.infer<typeof ReportRow>

// What forms send and show

const byServer = { author: true, createdAt: true } as const

export const NewExpense = ExpenseRecord.omit({ ...byServer, product: true })
export type NewExpense = z.infer<typeof NewExpense>
export const NewIncome = IncomeRecord.omit({
  ...byServer,
  company: true,
  contact: true,
  pulpalPaymentResult: true,
}).extend({
  /** With this payment its project is completed. */
  complete: z.literal(true).optional(),
})
export type NewIncome = z.infer<typeof NewIncome>
export const NewReport = ReportRecord.omit({ ...byServer, number: true }).refine(
  ({ startDate, endDate }) => !(startDate > endDate),
  // Also where something else is wrong: a form marks all at once.
  { path: ['endDate'], when: ({ value }) => !!value },
)
export type NewReport = z.infer<typeof NewReport>

const opened = {
  _id: Id,
  name: z.string(),
  /** Also where the project itself is hidden: currency and group are not the record's own then. */
  isOfProject: z.boolean(),
  projectName: z.string().optional(),
  photo: FileRecord.pick({ _id: true, collection: true, name: true, size: true }).optional(),
}
/** An expense whose page is open. Fields that the person may not see are missing. */
export const OpenExpense = ExpenseRecord.partial().extend({ ...opened, merchantName: z.string().optional() })
export type OpenExpense = z.infer<typeof OpenExpense>
export const OpenIncome = IncomeRecord.partial().extend(opened)
export type OpenIncome = z.infer<typeof OpenIncome>
export const OpenReport = ReportRecord.partial().extend({ _id: Id, title: z.string() })
export type OpenReport = z.infer<typeof OpenReport>

/** What a report comes to in one currency, which is called by its name. A figure that the person may not see is missing. */
export const BalanceRow = record({
  _id: z.string(),
  expense: z.number().optional(),
  income: z.number().optional(),
  advance: z.number().optional(),
})
export type BalanceRow = z.infer<typeof BalanceRow>

const edited = { name: true, date: true, amount: true, currency: true, description: true, category: true } as const
const filed = { report: true, responsibleUser: true, groupId: true, tags: true, image: true } as const
const ExpenseChanges = changesOf(ExpenseRecord.pick({ ...edited, ...filed, merchant: true }))
const IncomeChanges = changesOf(IncomeRecord.pick({ ...edited, ...filed }))
const ReportChanges = changesOf(NewReport)

export const financeMethods = {
  // The same form sent again is still one record.
  addExpense: method([NewExpense], done),
  addIncome: method([NewIncome], done),
  /** Takes the touched fields only, and of lists among them what the person saw when he began. */
  editExpense: method([Id, ExpenseChanges, ExpenseChanges.optional()], done),
  editIncome: method([Id, IncomeChanges, IncomeChanges.optional()], done),
  /** These give back how many are gone. */
  deleteExpenses: method([Selected], z.number()),
  deleteIncomes: method([Selected], z.number()),
  /** A form gave up this photo. One that a record took meanwhile stays. */
  removeImageExp: method([Id], z.void()),
  removeImageInc: method([Id], z.void()),

  /** Takes the expenses and incomes that it holds from now on, too. */
  addReport: method([NewReport, Selected, Selected], done),
  editReport: method([Id, ReportChanges, Selected, Selected, ReportChanges.optional()], done),
  deleteReports: method([Selected], z.number()),
  /** Takes them out of the report, and gives back how many were in it. */
  changeExpensesReport: method([Selected, Id], z.number()),
  changeIncomesReport: method([Selected, Id], z.number()),
}

const [rows, offset, sort, expenseSearch] = pageArgs('expense')
const incomeSearch = searchOf('income').optional()
const reportSearch = searchOf('report').optional()

export const financePublications = {
  'all.expenses': publication([expenseSearch, rows, offset, sort], { expense: ExpenseRow }),
  'all.incomes': publication([incomeSearch, rows, offset, sort], { income: IncomeRow }),
  'all.reports': publication([rows, offset, reportSearch, sort], { report: ReportRow }),
  expenseCount: publication([expenseSearch], { expense_count: FinanceCount }),
  incomeCount: publication([incomeSearch], { income_count: FinanceCount }),
  reportCount: publication([reportSearch], { report_count: FinanceCount }),

  'this.expense': publication([Id], { this_expense: OpenExpense }),
  'this.income': publication([Id], { this_income: OpenIncome }),
  'this.report': publication([Id], { this_report: OpenReport }),
  'edit.this.report': publication([Id], { this_report: OpenReport }),
  reportBalance: publication([Id], { report_balance: BalanceRow }),

  /** Names that were used before, each once. */
  expensesByName: publication([Typed], { expense_names: ProjectName }),
  incomesByName: publication([Typed], { income_names: ProjectName }),
}
