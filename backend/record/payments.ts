import { Expenses, Incomes } from 'backend/finance/kinds'
import type { Me } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import { CallError } from 'live/CallError'
import type { DealRecord } from 'model/deals/deals'
import type { IncomeRecord } from 'model/finance/finance'
import { sumOf } from 'model/platform/prices'
import type { StagedKind } from 'model/record/recordKinds'

type Sums = Record<string, number>

const byProject = {
  none: () => new Map<string, Sums>(),
  add(paid: Map<string, Sums>, { project = '', amount, currency }: IncomeRecord, sign: 1 | -1) {
    const sums = paid.get(project) ?? {}
    paid.set(project, sums)
    sums[currency] = sumOf([sums[currency] ?? 0, sign * amount])
  },
}

/**
 * What customers have paid for each project, by currency: all of it, whoever may see the single payments. Read it at once:
 * it goes on changing with them.
 */
export const paidByProject = (me: Me): ReadonlyMap<string, Readonly<Sums>> =>
  me.table(Incomes).total('paid by project', ({ project }) => !!project, byProject)

/** Something is booked on the project, always in its currency. */
export const hasMoney = (me: Me, project: string) =>
  me.table(Incomes).lookUp('project', project).length > 0 || me.table(Expenses).lookUp('project', project).length > 0

/** With another currency, of the project or of its deal, all that is booked would no longer count. */
export function mustKeepCurrency(me: Me, projectId = '', currency?: string) {
  const project = me.table(Projects).get(projectId)
  if (project && currency && currency !== project.currency && hasMoney(me, projectId))
    throw new CallError('project.currencyStays')
}

/**
 * Only what can be paid is owed: a deal is paid through its project, so one that was won without any owes nothing, as one
 * that is not won yet.
 */
export const canOwe = (kind: StagedKind, { status, project_id }: Pick<Partial<DealRecord>, 'status' | 'project_id'>) =>
  kind === 'project' || (status === true && !!project_id)
