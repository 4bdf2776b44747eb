import { Incomes } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import type { Table } from 'live/server/Table'
import type { IncomeRecord } from 'model/finance/finance'
import { sumsOf } from 'model/finance/money'

type Sums = Record<string, number>

const known = new WeakMap<Table<IncomeRecord>, { version: number; sums: Map<string, Sums> }>()

/** What customers have paid for each project, by currency: all of it, whoever may see the single payments. */
export function paidByProject(me: Me): Map<string, Sums> {
  const table = me.table(Incomes)
  const { version } = table
  const last = known.get(table)
  if (last?.version === version) return last.sums
  const payments = new Map<string, IncomeRecord[]>()
  for (const income of table.find()) {
    if (!income.project) continue
    const others = payments.get(income.project)
    if (others) others.push(income)
    else payments.set(income.project, [income])
  }
  const sums = new Map([...payments].map(([project, incomes]) => [project, sumsOf(incomes)]))
  known.set(table, { version, sums })
  return sums
}

/** What is left to be paid. Stored amounts have whole cents, which leave no crumbs. */
export const owedOf = (budget: number, paid: number) => (Math.round(budget * 100) - Math.round(paid * 100)) / 100
