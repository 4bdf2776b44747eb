import { currentUser } from 'client/platform/account'
import { isDesktop } from 'client/platform/device'
import { can, currentRights } from 'client/platform/rights'
import { canSeeStatistics, type ModuleName } from 'model/accounts/rights'
import { type Regions, routeAt } from './routes'

/** What stands in an address at the places that its route names. */
type Params = Record<string, string | undefined>

/** Whether the page behind it may be drawn; undefined while the rights are not known yet. */
type Gate = (regions: Regions, params: Params) => boolean | undefined

const moduleGate =
  (module: ModuleName): Gate =>
  ({ key }) =>
    can(module, key!)

/** Everybody sees their own profile. */
const profileGate: Gate = ({ key }, { username }) =>
  (username !== undefined && username === currentUser()?.username) || can('users', key!)

export const gates: Record<string, Gate> = {
  authRecord: ({ module, key }) => can(module!, key!),
  authTask: moduleGate('tasks'),
  authProduct: moduleGate('products'),
  authStore: moduleGate('stores'),
  authExpense: moduleGate('expenses'),
  authIncome: moduleGate('incomes'),
  authReport: moduleGate('reports'),
  authJournal: moduleGate('journal'),
  authSearch: moduleGate('search'),
  authSettings: moduleGate('settings'),
  authProfile: profileGate,
  authStatistica: ({ type }) => isDesktop() && canSeeStatistics(currentRights(), type!),
  authDashboard: moduleGate('dashboard'),
  authDashboardV2: moduleGate('dashboard'),
}

/** Whether a page would be drawn there, so that nobody is offered a link that ends at "not found". */
export function mayOpen(path: string, params: Params): boolean | undefined {
  const row = routeAt.get(path)
  const gate = row && gates[row.main]
  return !gate || row.profile !== undefined || gate(row, params)
}
