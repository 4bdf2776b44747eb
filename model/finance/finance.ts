import { incomeTypes } from 'model/platform/codes'
import { newReportNumber } from 'model/platform/ids'
import {
  Amount,
  anyText,
  CreatedAt,
  Id,
  Ids,
  list,
  longest,
  OptionalId,
  OwnId,
  openObject,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { z } from 'zod'

const money = {
  _id: OwnId,
  name: text({ max: 50 }),
  amount: Amount,
  currency: Id,
  date: z.date(),
  project: OptionalId,
  /** The reports that hold it. */
  report: Ids.optional(),
  responsibleUser: OptionalId,
  author: OptionalId,
  description: optionalText({ max: longest.note }),
  tags: Ids.optional(),
  groupId: OptionalId,
  /** A photo of the receipt. */
  image: OptionalId,
  createdAt: CreatedAt,
}

export const ExpenseRecord = record({
  ...money,
  category: Id,
  merchant: OptionalId,
  /** The product that was bought. */
  product: OptionalId,
})
export type ExpenseRecord = z.infer<typeof ExpenseRecord>

export const IncomeRecord = record({
  ...money,
  category: OptionalId,
  /** A payment belongs to a project. */
  type: z.enum(incomeTypes).default('income'),
  company: OptionalId,
  contact: OptionalId,
  /** What the payment gateway said about a paid link. */
  pulpalPaymentResult: openObject().optional(),
})
export type IncomeRecord = z.infer<typeof IncomeRecord>

const Now = z.date().default(() => new Date())

/** Expenses and incomes of a period, with what was paid in advance. */
export const ReportRecord = record({
  _id: OwnId,
  number: anyText().default(newReportNumber),
  title: text({ max: 50 }),
  description: optionalText({ max: 200 }),
  startDate: Now,
  endDate: Now,
  advances: list(record({ value: Amount.optional(), currency: OptionalId })).optional(),
  responsibleUser: OptionalId,
  author: OptionalId,
  groupId: OptionalId,
  tags: Ids.optional(),
  createdAt: CreatedAt,
})
export type ReportRecord = z.infer<typeof ReportRecord>

/** What expenses, or incomes, are sorted by. */
export const FinanceCategoryRecord = record({
  _id: OwnId,
  name: text({ max: 50 }),
  description: optionalText({ max: 200 }),
  createdAt: CreatedAt,
})
export type FinanceCategoryRecord = z.infer<typeof FinanceCategoryRecord>

/** Who was paid. */
export const MerchantRecord = record({ _id: OwnId, name: text({ max: 50 }), createdAt: CreatedAt })
export type MerchantRecord = z.infer<typeof MerchantRecord>

const Totals = z.record(z.string(), z.number())

/** How many records a list has, and what they add up to in each currency. */
export const FinanceCount = record({
  _id: Id,
  count: z.number(),
  expenses: Totals.optional(),
  incomes: Totals.optional(),
})
export type FinanceCount = z.infer<typeof FinanceCount>
