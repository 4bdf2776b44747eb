/*
 * Maps each address of the signed-in part to the template in the page area, the page behind it and
 * the right that is asked for. Rows written by hand come first; the kinds of record whose list is
 * not among them then get three generated rows each. Both end up in `routes`, which `routeAt`
 * indexes by path, and `templateOf` reduces a row to the name of its page. The login pages are a
 * list of their own and are not part of that index. Everything is built once, when the module
 * loads.
 */
import type { Action, ModuleName, StatisticsType } from 'model/accounts/rights'
import { kindNames, type RecordKind, type RecordType, recordKinds, typeOf } from 'model/record/recordKinds'

/** What a route hands to its layout. */
export interface Regions {
  /** The template in the page area: a gate or a page. */
  main: string
  /** The page that the gate draws when it opens. */
  temp?: string
  /** Whose right the gate of a record asks for, and the action. */
  module?: ModuleName
  /**
   * Pages without a gate, such as `/inbox`, leave it out. The settings rows ask for `show` even
   * where something is added, as `/usersgroupadd` does, so the key does not follow from the
   * address.
   */
  key?: Action
  /** What the dashboard gates draw for somebody without a dashboard. */
  profile?: string
  /** The kind of statistics that the statistics gate asks for. */
  type?: StatisticsType
}

/**
 * One address together with its regions. Rows are plain data, so they can be spread and partly
 * overridden, as the row of `/statistics` does.
 */
export interface RouteRow extends Regions {
  /**
   * A pattern, not a concrete address: `/store/:id` stands for every store. The same string is the
   * key in `routeAt`.
   */
  path: string
}

/**
 * No row has a `temp`, so `main` is the page itself and `templateOf` gives `login` for the first
 * one. These rows are not spread into `routes`, so `routeAt` finds nothing for `/login`.
 */
export const signedOutRoutes: RouteRow[] = [
  { path: '/login', main: 'login' },
  { path: '/forgotpassword', main: 'forgotPassword' },
  { path: '/reset-password/:token', main: 'resetPassword' },
]

/**
 * Shared by `/` and `/dashboardV2`, which thereby keep the same gate and page. The type leaves out
 * `path`, so each row that spreads this has to bring its own.
 */
const ownDashboard: Omit<RouteRow, 'path'> = {
  main: 'authDashboardV2',
  temp: 'dashboardV2',
  key: 'showUserDashboard',
  profile: 'profile',
}

/**
 * Builds the row of one statistics page: `statistics('tasks', 'statistics_tasks', 'task')` stands
 * at `/statistic/tasks` and asks for the type `task`. The main page passes an empty name and
 * replaces the resulting `/statistic/` with `/statistics`; its `path` must stay behind the spread,
 * or the built one would win.
 */
const statistics = (page: string, temp: string, type: StatisticsType): RouteRow => ({
  path: `/statistic/${page}`,
  main: 'authStatistica',
  temp,
  key: 'show',
  type,
})

/**
 * With a `temp`, `main` is the gate and `temp` the page behind it; without one, `main` is the
 * page. A list address here has a second effect: a kind of record whose `listPath` equals one of
 * these paths gets none of its three generated rows. Its form and card therefore need rows here
 * too, and taking out only the list row would bring all three generated ones in beside those that
 * remain.
 */
const ownRoutes: RouteRow[] = [
  { path: '/', ...ownDashboard },
  { path: '/dashboardV2', ...ownDashboard },
  {
    path: '/dashboard',
    main: 'authDashboard',
    temp: 'main_dashboard',
    key: 'showCompanyDashboard',
    profile: 'profile',
  },

  { path: '/task', main: 'authTask', temp: 'task', key: 'show' },
  { path: '/products', main: 'authProduct', temp: 'products', key: 'show' },
  { path: '/productadd', main: 'authProduct', temp: 'product_add', key: 'add' },
  { path: '/product/:id', main: 'authProduct', temp: 'product', key: 'show' },
  { path: '/productHistory/:id', main: 'authProduct', temp: 'productHistory', key: 'show' },
  { path: '/stores', main: 'authStore', temp: 'stores', key: 'show' },
  { path: '/addstore', main: 'authStore', temp: 'addStore', key: 'add' },
  { path: '/store/:id', main: 'authStore', temp: 'store', key: 'show' },
  { path: '/expenses/add', main: 'authExpense', temp: 'addExpense', key: 'add' },
  { path: '/expenses/edit/:_id', main: 'authExpense', temp: 'editExpense', key: 'edit' },
  { path: '/expenses/all', main: 'authExpense', temp: 'expenses', key: 'show' },
  { path: '/report/add', main: 'authReport', temp: 'addReport', key: 'add' },
  { path: '/report/edit/:_id', main: 'authReport', temp: 'editReport', key: 'edit' },
  { path: '/report/all', main: 'authReport', temp: 'reports', key: 'show' },
  { path: '/report/:_id', main: 'authReport', temp: 'report', key: 'show' },
  { path: '/incomes/add', main: 'authIncome', temp: 'addIncome', key: 'add' },
  { path: '/incomes/edit/:_id', main: 'authIncome', temp: 'editIncome', key: 'edit' },
  { path: '/incomes/all', main: 'authIncome', temp: 'incomes', key: 'show' },
  { path: '/search', main: 'authSearch', temp: 'search', key: 'show' },
  { path: '/journal', main: 'authJournal', temp: 'journal', key: 'show' },
  { path: '/user/:username', main: 'authProfile', temp: 'profile', key: 'profile' },
  { path: '/users', main: 'authProfile', temp: 'usersList', key: 'list' },

  { path: '/adduser', main: 'addUser' },
  { path: '/salesgoal/:id', main: 'salesGoal' },
  { path: '/notifications', main: 'notifications' },
  { path: '/inbox', main: 'generalBox' },
  { path: '/sms', main: 'smsBox' },
  { path: '/emailView', main: 'emailView' },
  { path: '/wazzupMessages', main: 'wzWhatsapp' },
  { path: '/call', main: 'callHistoryV2' },
  { path: '/callbackList', main: 'callbackList' },
  { path: '/callbackSettings', main: 'callbackSettings' },
  { path: '/integrations', main: 'integrations' },
  { path: '/integrations/google/auth/response', main: 'googleResponse' },
  { path: '/ecommerce', main: 'App.Ecom' },
  { path: '/ecommerce/settings', main: 'App.Ecom.Settings' },
  { path: '/apiSettings', main: 'apiSettings' },

  { path: '/callSettings', main: 'authSettings', temp: 'sipSettings', key: 'show' },
  { path: '/groups', main: 'authSettings', temp: 'userGroups', key: 'show' },
  { path: '/usersgroupadd', main: 'authSettings', temp: 'users_group_add', key: 'show' },
  { path: '/usersgroup/:id', main: 'authSettings', temp: 'users_group_edit', key: 'show' },
  { path: '/webforms', main: 'authSettings', temp: 'webforms', key: 'show' },
  { path: '/formadd', main: 'authSettings', temp: 'webFormAdd', key: 'show' },
  { path: '/form/edit/:id', main: 'authSettings', temp: 'webFormEdit', key: 'show' },
  { path: '/fields', main: 'authSettings', temp: 'fields', key: 'show' },
  { path: '/contactsources', main: 'authSettings', temp: 'contactSources', key: 'show' },
  { path: '/categories', main: 'authSettings', temp: 'usercategories', key: 'show' },
  { path: '/pipeline', main: 'authSettings', temp: 'pipeline', key: 'show' },
  { path: '/failreason', main: 'authSettings', temp: 'lead_fail_reason', key: 'show' },
  { path: '/smssettings', main: 'authSettings', temp: 'sms_settings', key: 'show' },
  { path: '/tag', main: 'authSettings', temp: 'tag', key: 'show' },
  { path: '/taxTypes', main: 'authSettings', temp: 'taxTypes', key: 'show' },
  { path: '/emailSettings', main: 'authSettings', temp: 'emailSettings', key: 'show' },
  { path: '/addsupplier', main: 'authSettings', temp: 'addSupplier', key: 'show' },
  { path: '/supplier/:id', main: 'authSettings', temp: 'supplier', key: 'show' },
  { path: '/addlegalentity', main: 'authSettings', temp: 'addLegalEntity', key: 'show' },
  { path: '/legalentity/:id', main: 'authSettings', temp: 'legalEntity', key: 'show' },
  { path: '/sizetypes', main: 'authSettings', temp: 'sizeTypes', key: 'show' },
  { path: '/storetypes', main: 'authSettings', temp: 'storeTypes', key: 'show' },
  { path: '/addbranch', main: 'authSettings', temp: 'addBranch', key: 'show' },
  { path: '/branch/:id', main: 'authSettings', temp: 'branch', key: 'show' },
  { path: '/settings/sales', main: 'authSettings', temp: 'salesSettings', key: 'show' },
  { path: '/settings/company', main: 'authSettings', temp: 'companySettings', key: 'show' },
  { path: '/settings/expenseSettings', main: 'authSettings', temp: 'expenseSettings', key: 'show' },

  { ...statistics('', 'statisticaMain', 'lead'), path: '/statistics' },
  statistics('tasks', 'statistics_tasks', 'task'),
  statistics('emails', 'statistics_emails', 'email'),
  statistics('sms', 'statistics_sms', 'sms'),
  statistics('calls', 'statistics_calls', 'call'),
  statistics('types', 'statistics_categories', 'category'),
  statistics('sources', 'statistics_sources', 'source'),
  statistics('funnel', 'statistics_pipeline', 'lead'),
  statistics('employees', 'statistics_users', 'users'),
  statistics('contract', 'statistics_leads', 'lead'),
  statistics('inc-exp', 'statistics_income_expense', 'inc/exp'),
  statistics('services', 'statistics_product', 'product'),
]

/** List, form and card of a kind of record: the pages `vehicleList`, `vehicleAdd` and `vehicle`. */
function routesOf(kind: RecordKind): RouteRow[] {
  // `path` is joined to `:id` with nothing in between, so it has to end in a slash: `/vehicle/`
  // gives `/vehicle/:id`, while `/vehicle` would give `/vehicle:id`.
  const { module, listPath, addPath, path } = recordKinds[kind]
  // The page names are made from this, and the suffixes have to match those in `RecordPage`.
  // `temp` is a plain string, so the compiler does not notice when only one of the two is changed.
  const name = typeOf(kind)
  // All generated rows share one gate, whose name does not tell the kinds apart; `module` does
  // that.
  const row = { main: 'authRecord', module }
  return [
    { ...row, path: listPath, temp: `${name}List`, key: 'show' },
    { ...row, path: addPath, temp: `${name}Add`, key: 'add' },
    { ...row, path: `${path}:id`, temp: name, key: 'show' },
  ]
}

/** The pages that such routes lead to. */
export type RecordPage<Type = Exclude<RecordType, 'expense' | 'income' | 'product' | 'report' | 'task'>> =
  Type extends string ? Type | `${Type}List` | `${Type}Add` : never

/** Older kinds have addresses or pages of their own making, which stand above. */
export const routes: RouteRow[] = [
  ...ownRoutes,
  ...kindNames.flatMap(kind =>
    ownRoutes.some(({ path }) => path === recordKinds[kind].listPath) ? [] : routesOf(kind),
  ),
]

/**
 * Looked up by the exact pattern: `/product/:id` is found, `/product/5` is not. If two rows had
 * the same path, the later one would replace the earlier here, while `routes` would keep both.
 */
export const routeAt = new Map(routes.map(row => [row.path, row]))

/** The page that a route leads to, for those whom its gate lets through. */
export const templateOf = ({ main, temp = main }: Regions) => temp
