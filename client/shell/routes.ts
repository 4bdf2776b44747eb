import type { Action, StatisticsType } from 'model/accounts/rights'

/** What a route hands to its layout. */
export interface Regions {
  /** The template in the page area: a gate or a page. */
  main: string
  /** The page that the gate draws when it opens. */
  temp?: string
  /** The action that the gate asks for. */
  key?: Action
  /** What the dashboard gates draw for somebody without a dashboard. */
  profile?: string
  /** The kind of statistics that the statistics gate asks for. */
  type?: StatisticsType
}

export interface RouteRow extends Regions {
  path: string
  /** Screens compare the current route's name; a few names stand for two addresses. */
  name: string
}

export const signedOutRoutes: RouteRow[] = [
  { path: '/login', name: 'App.login', main: 'login' },
  { path: '/forgotpassword', name: 'App.forgotPassword', main: 'forgotPassword' },
  { path: '/reset-password/:token', name: 'App.resetPassword', main: 'resetPassword' },
]

const ownDashboard: Omit<RouteRow, 'path'> = {
  name: 'App.layout',
  main: 'authDashboardV2',
  temp: 'dashboardV2',
  key: 'showUserDashboard',
  profile: 'profile',
}

const statistics = (page: string, name: string, temp: string, type: StatisticsType): RouteRow => ({
  path: `/statistic/${page}`,
  name,
  main: 'authStatistica',
  temp,
  key: 'show',
  type,
})

export const routes: RouteRow[] = [
  { path: '/', ...ownDashboard },
  { path: '/dashboardV2', ...ownDashboard },
  {
    path: '/dashboard',
    name: 'App.dashboard_company',
    main: 'authDashboard',
    temp: 'main_dashboard',
    key: 'showCompanyDashboard',
    profile: 'profile',
  },

  { path: '/contacts', name: 'App.contacts', main: 'authContact', temp: 'contactList', key: 'show' },
  { path: '/contactadd', name: 'App.contactadd', main: 'authContact', temp: 'contactAdd', key: 'add' },
  { path: '/contact/:id', name: 'App.contact', main: 'authContact', temp: 'contact', key: 'show' },
  { path: '/companies', name: 'App.companies', main: 'authCompany', temp: 'companyList', key: 'show' },
  { path: '/companyadd', name: 'App.companyadd', main: 'authCompany', temp: 'companyAdd', key: 'add' },
  { path: '/company/:id', name: 'App.company', main: 'authCompany', temp: 'company', key: 'show' },
  { path: '/leads', name: 'App.leads', main: 'authLead', temp: 'leadList', key: 'show' },
  { path: '/leadadd', name: 'App.leadadd', main: 'authLead', temp: 'leadAdd', key: 'add' },
  { path: '/lead/:id', name: 'App.lead', main: 'authLead', temp: 'lead', key: 'show' },
  { path: '/projects', name: 'App.projects', main: 'authProject', temp: 'projectList', key: 'show' },
  { path: '/projectadd', name: 'App.projectadd', main: 'authProject', temp: 'projectAdd', key: 'add' },
  { path: '/project/:id', name: 'App.project', main: 'authProject', temp: 'project', key: 'show' },
  { path: '/task', name: 'App.task', main: 'authTask', temp: 'task', key: 'show' },
  { path: '/products', name: 'App.products', main: 'authProduct', temp: 'products', key: 'show' },
  { path: '/productadd', name: 'App.product_add', main: 'authProduct', temp: 'product_add', key: 'add' },
  { path: '/product/:id', name: 'App.product', main: 'authProduct', temp: 'product', key: 'show' },
  { path: '/productHistory/:id', name: 'App.productHistory', main: 'authProduct', temp: 'productHistory', key: 'show' },
  { path: '/stores', name: 'App.stores', main: 'authStore', temp: 'stores', key: 'show' },
  { path: '/addstore', name: 'App.addstore', main: 'authStore', temp: 'addStore', key: 'add' },
  { path: '/store/:id', name: 'App.store', main: 'authStore', temp: 'store', key: 'show' },
  { path: '/expenses/add', name: 'App.expenseAdd', main: 'authExpense', temp: 'addExpense', key: 'add' },
  { path: '/expenses/edit/:_id', name: 'App.expenseEdit', main: 'authExpense', temp: 'editExpense', key: 'edit' },
  { path: '/expenses/all', name: 'App.expenses', main: 'authExpense', temp: 'expenses', key: 'show' },
  { path: '/report/add', name: 'App.reportAdd', main: 'authReport', temp: 'addReport', key: 'add' },
  { path: '/report/edit/:_id', name: 'App.reportEdit', main: 'authReport', temp: 'editReport', key: 'edit' },
  { path: '/report/all', name: 'App.reports', main: 'authReport', temp: 'reports', key: 'show' },
  { path: '/report/:_id', name: 'App.report', main: 'authReport', temp: 'report', key: 'show' },
  { path: '/incomes/add', name: 'App.incomeAdd', main: 'authIncome', temp: 'addIncome', key: 'add' },
  { path: '/incomes/edit/:_id', name: 'App.incomeEdit', main: 'authIncome', temp: 'editIncome', key: 'edit' },
  { path: '/incomes/all', name: 'App.incomeAll', main: 'authIncome', temp: 'incomes', key: 'show' },
  { path: '/search', name: 'App.search', main: 'authSearch', temp: 'search', key: 'show' },
  { path: '/journal', name: 'App.journal', main: 'authJournal', temp: 'journal', key: 'show' },
  { path: '/user/:username', name: 'App.user', main: 'authProfile', temp: 'profile', key: 'profile' },
  { path: '/users', name: 'App.users', main: 'authProfile', temp: 'usersList', key: 'list' },

  { path: '/adduser', name: 'App.addUser', main: 'addUser' },
  { path: '/salesgoal/:id', name: 'App.salesGoal', main: 'salesGoal' },
  { path: '/notifications', name: 'App.notifications', main: 'notifications' },
  { path: '/inbox', name: 'App.generalBox', main: 'generalBox' },
  { path: '/sms', name: 'App.smsBox', main: 'smsBox' },
  { path: '/emailView', name: 'App.emailView', main: 'emailView' },
  { path: '/wazzupMessages', name: 'App.wazzup', main: 'wzWhatsapp' },
  { path: '/call', name: 'App.calls', main: 'callHistoryV2' },
  { path: '/callbackList', name: 'App.callbackList', main: 'callbackList' },
  { path: '/callbackSettings', name: 'App.callbackSettings', main: 'callbackSettings' },
  { path: '/integrations', name: 'App.integrations', main: 'integrations' },
  { path: '/integrations/google/auth/response', name: 'App.googleResponse', main: 'googleResponse' },
  { path: '/ecommerce', name: 'App.Ecom', main: 'App.Ecom' },
  { path: '/ecommerce/settings', name: 'App.Ecom.Settings', main: 'App.Ecom.Settings' },
  { path: '/apiSettings', name: 'App.apiSettings', main: 'apiSettings' },
  { path: '/statistics', name: 'App.statistics', main: 'statisticaMain' },

  { path: '/callSettings', name: 'App.callSettings', main: 'authSettings', temp: 'sipSettings', key: 'show' },
  { path: '/groups', name: 'App.groups', main: 'authSettings', temp: 'userGroups', key: 'show' },
  { path: '/usersgroupadd', name: 'App.usersgroupadd', main: 'authSettings', temp: 'users_group_add', key: 'show' },
  { path: '/usersgroup/:id', name: 'App.usersgroupedit', main: 'authSettings', temp: 'users_group_edit', key: 'show' },
  { path: '/webforms', name: 'App.webforms', main: 'authSettings', temp: 'webforms', key: 'show' },
  { path: '/formadd', name: 'App.formadd', main: 'authSettings', temp: 'webFormAdd', key: 'show' },
  { path: '/form/edit/:id', name: 'App.formedit', main: 'authSettings', temp: 'webFormEdit', key: 'show' },
  { path: '/fields', name: 'App.fields', main: 'authSettings', temp: 'fields', key: 'show' },
  { path: '/contactsources', name: 'App.contactsources', main: 'authSettings', temp: 'contactSources', key: 'show' },
  { path: '/categories', name: 'App.categories', main: 'authSettings', temp: 'usercategories', key: 'show' },
  { path: '/pipeline', name: 'App.pipeline', main: 'authSettings', temp: 'pipeline', key: 'show' },
  { path: '/failreason', name: 'App.failreason', main: 'authSettings', temp: 'lead_fail_reason', key: 'show' },
  { path: '/smssettings', name: 'App.sms_settings', main: 'authSettings', temp: 'sms_settings', key: 'show' },
  { path: '/tag', name: 'App.tag', main: 'authSettings', temp: 'tag', key: 'show' },
  { path: '/taxTypes', name: 'App.taxTypes', main: 'authSettings', temp: 'taxTypes', key: 'show' },
  { path: '/emailSettings', name: 'App.emailSettings', main: 'authSettings', temp: 'emailSettings', key: 'show' },
  { path: '/addsupplier', name: 'App.supplieradd', main: 'authSettings', temp: 'addSupplier', key: 'show' },
  { path: '/supplier/:id', name: 'App.supplier', main: 'authSettings', temp: 'supplier', key: 'show' },
  { path: '/addlegalentity', name: 'App.addlegalentity', main: 'authSettings', temp: 'addLegalEntity', key: 'show' },
  { path: '/legalentity/:id', name: 'App.supplier', main: 'authSettings', temp: 'legalEntity', key: 'show' },
  { path: '/sizetypes', name: 'App.sizetypes', main: 'authSettings', temp: 'sizeTypes', key: 'show' },
  { path: '/storetypes', name: 'App.storetypes', main: 'authSettings', temp: 'storeTypes', key: 'show' },
  { path: '/addbranch', name: 'App.addbranch', main: 'authSettings', temp: 'addBranch', key: 'show' },
  { path: '/branch/:id', name: 'App.branch', main: 'authSettings', temp: 'branch', key: 'show' },
  { path: '/settings/sales', name: 'App.salesSettings', main: 'authSettings', temp: 'salesSettings', key: 'show' },
  {
    path: '/settings/company',
    name: 'App.companySettings',
    main: 'authSettings',
    temp: 'companySettings',
    key: 'show',
  },
  {
    path: '/settings/expenseSettings',
    name: 'App.expenseSettings',
    main: 'authSettings',
    temp: 'expenseSettings',
    key: 'show',
  },

  statistics('tasks', 'App.statistics_tasks', 'statistics_tasks', 'task'),
  statistics('emails', 'App.statistics_emails', 'statistics_emails', 'email'),
  statistics('sms', 'App.statistics_sms', 'statistics_sms', 'sms'),
  statistics('calls', 'App.statistics_calls', 'statistics_calls', 'call'),
  statistics('types', 'App.statistics_categories', 'statistics_categories', 'category'),
  statistics('sources', 'App.statistics_sources', 'statistics_sources', 'source'),
  statistics('funnel', 'App.pipeline', 'statistics_pipeline', 'lead'),
  statistics('employees', 'App.statistics_users', 'statistics_users', 'users'),
  statistics('contract', 'App.statistics_leads', 'statistics_leads', 'lead'),
  statistics('inc-exp', 'App.statistics_inc_exp', 'statistics_income_expense', 'inc/exp'),
  statistics('services', 'App.products', 'statistics_product', 'product'),
]

export const routeAt = new Map(routes.map(row => [row.path, row]))

/** The page that a route leads to, for those whom its gate lets through. */
export const pageOf = ({ main, temp = main }: Regions) => temp
