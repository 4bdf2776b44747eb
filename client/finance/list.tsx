/*
 * Describes the lists of expenses, incomes and reports: where rows and totals come from, how cells
 * look, what a phone shows and which method deletes. Expenses and incomes share their cells and
 * phone item through moneyList, which is told the kind; reports have their own. In the money
 * lists, the right to edit decides whether a name or an amount is a link or plain text.
 */
import { useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import { nameCell, plainLink, sharedCell, textCell } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import type { ExpenseRow, IncomeRow, ReportRow } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { displaySimpleDate } from 'model/platform/dates'
import { recordKinds } from 'model/record/recordKinds'
import { Fragment } from 'react'
import { Link } from 'react-router'
import styles from './list.module.css'
import { Sums } from './Sums'
import { expenseSearch, incomeSearch, reportSearch } from './search'

/** The page of a record is there to change it: whoever may not, reads its name. */
const link = (kind: MoneyKind, { _id, name = '' }: ExpenseRow | IncomeRow) =>
  can(recordKinds[kind].module, 'edit') ? nameCell(recordKinds[kind].path + _id, name) : textCell(name)

/**
 * Without reports the cell is false, which React draws as nothing. Two reports titled A and B give
 * the links "A, B", and the title attribute names them one to a line, for when the cell is too
 * narrow to read.
 */
const reportCell = (reports: ExpenseRow['reports'] = []) =>
  reports.length > 0 && (
    <span className={styles.reports} title={reports.map(({ title }) => title).join('\n')}>
      {reports.map(({ _id, title }, index) => (
        <Fragment key={_id}>
          {index > 0 && ', '}
          <Link to={recordKinds.report.path + _id}>{title}</Link>
        </Fragment>
      ))}
    </span>
  )

/** The amount is what one most often wants to mend. */
const amountCell = (kind: MoneyKind, { _id, amount }: ExpenseRow | IncomeRow) =>
  amount !== undefined &&
  (can(recordKinds[kind].module, 'edit')
    ? plainLink(recordKinds[kind].path + _id, centsText(amount))
    : centsText(amount))

/**
 * The kind picks the module whose edit right is asked, the path of the links and the text key:
 * 'income' gives 'income.noneYet'. The result is spread first into each list, so a property
 * written after it there would win over the shared one.
 */
const moneyList = (kind: MoneyKind) => ({
  kind,
  noneYet: `${kind}.noneYet` as const,
  // Hidden amounts leave the column empty, so 0.00 is written.
  amounts: ['amount'],
  cells: {
    name: (row: ExpenseRow) => link(kind, row),
    amount: (row: ExpenseRow) => amountCell(kind, row),
    currency: ({ currency }: ExpenseRow) => <span className={styles.currency}>{currency}</span>,
    report: ({ reports }: ExpenseRow) => reportCell(reports),
    date: ({ date }: ExpenseRow) => textCell(displaySimpleDate(date)),
    project: ({ project }: ExpenseRow) => project && plainLink(recordKinds.project.path + project._id, project.name),
    tags: sharedCell('tagIds'),
  },
  // An amount of 0 is written, while an undefined one leaves its place empty. Without the right to
  // edit, the item has the key path with the value undefined; with the right, the spread of false
  // adds no key at all.
  phoneItem: ({ amount, currency, category, date }: ExpenseRow) => ({
    about: category ?? '',
    amount: amount !== undefined && (
      <>
        {centsText(amount)} <span className={styles.currency}>{currency}</span>
      </>
    ),
    date: displaySimpleDate(date),
    ...(!can(recordKinds[kind].module, 'edit') && { path: undefined }),
  }),
  fields: [],
})

/** The list of expenses. */
export const expenseList: ListSpec<ExpenseRow> = {
  ...moneyList('expense'),
  search: expenseSearch,
  title: 'settings.expenses',
  // The criteria come first here and for incomes, but all.reports takes them after rows and
  // offset. Arguments go by position, so the order must not be evened out on one side alone.
  useRows: (rows, offset, sort, criteria) => useSubscription('all.expenses', criteria, rows, offset, sort),
  // Three states reach Sums: undefined while no totals are there, which keeps the place; an empty
  // object when the totals hold no expenses, which draws nothing; and otherwise the sums by
  // currency id.
  useTotals(criteria) {
    const [totals] = useSubscription('expenseCount', criteria).docs
    return { count: totals?.count, sums: <Sums sums={totals && (totals.expenses ?? {})} /> }
  },
  removeMethod: 'deleteExpenses',
  removed: 'deletedExpenses',
}

/** The list of incomes. */
export const incomeList: ListSpec<IncomeRow> = {
  ...moneyList('income'),
  search: incomeSearch,
  title: 'menu.incomes',
  useRows: (rows, offset, sort, criteria) => useSubscription('all.incomes', criteria, rows, offset, sort),
  useTotals(criteria) {
    // The same as for expenses, but the sums stand under incomes.
    const [totals] = useSubscription('incomeCount', criteria).docs
    return { count: totals?.count, sums: <Sums sums={totals && (totals.incomes ?? {})} /> }
  },
  removeMethod: 'deleteIncomes',
  removed: 'deletedIncomes',
}

/** The list of expense reports. */
export const reportList: ListSpec<ReportRow> = {
  kind: 'report',
  search: reportSearch,
  title: 'settings.reports',
  noneYet: 'report.noneYet',
  // Rows and offset come before the criteria, unlike in the two money lists.
  useRows: (rows, offset, sort, criteria) => useSubscription('all.reports', rows, offset, criteria, sort),
  // Reports are only counted: sums is plainly undefined, not a Sums element, so no place is kept
  // for them.
  useTotals(criteria) {
    const [totals] = useSubscription('reportCount', criteria).docs
    return { count: totals?.count, sums: undefined }
  },
  removeMethod: 'deleteReports',
  removed: 'deletedReports',
  cells: {
    // A report without a number gets no link in this column.
    number: ({ _id, number }) => number && plainLink(recordKinds.report.path + _id, number),
    startDate: ({ startDate }) => textCell(displaySimpleDate(startDate)),
    endDate: ({ endDate }) => textCell(displaySimpleDate(endDate)),
    tags: sharedCell('tagIds'),
  },
  // Both filters drop what is missing, so no separator is left hanging. A person with both days
  // reads "person · start – end"; with only the end day and no person, just that day is left.
  phoneItem: ({ responsibleUser = '', startDate, endDate }) => ({
    about: [
      responsibleUser,
      [startDate, endDate]
        .filter(Boolean)
        .map(day => displaySimpleDate(day))
        .join(' – '),
    ]
      .filter(Boolean)
      .join(' · '),
  }),
  fields: [],
}
