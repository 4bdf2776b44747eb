/*
 * Holds the tables behind the navigation: the whole menu, the forms for new records and the opener
 * of the phone's menu. The entries are data with small functions in them, so rights, account and
 * counts are read when somebody asks and not when the module loads. `offered` filters a table by
 * gate and then by `isFor`, `linkOf` fills in the address, and `isCurrent` marks the entry of the
 * shown page. For that, `pages` must name what the path does not cover: `/contact/5` does not
 * begin with `/contacts/`, so only the pattern makes contacts current there.
 */
import {
  IconArrowDownLeft,
  IconArrowsUpDown,
  IconArrowUpRight,
  IconBriefcase,
  IconBuilding,
  IconCashBanknote,
  IconChartPie,
  IconHistory,
  IconLayoutDashboard,
  IconLayoutGrid,
  IconListCheck,
  IconMail,
  IconMenu2,
  IconMessages,
  IconPackage,
  IconPhone,
  IconSearch,
  IconSettings,
  IconUser,
  IconUserPlus,
  IconUsers,
} from '@tabler/icons-react'
import { currentUser, isRoot } from 'client/platform/account'
import { Tenants, TotalMissedCallbacks, TotalReceivedEmailsCount, WzSettings } from 'client/platform/collections'
import { can, canSee, currentRights } from 'client/platform/rights'
import { canSeeCallbacks, canSeeCallHistory, canSendEmail, smsActive } from 'model/accounts/userHelpers'
import type { MenuEntry, MenuItem, Opener } from './menuItems'

/**
 * Undefined while there is no document. The group and its callback entry share it, so both show
 * the same number.
 */
const missedCallbacks = () => TotalMissedCallbacks.findOne()?.count

/** The whole menu. The page's own gate decides first, so an entry names only what is asked for beyond that. */
export const menu: MenuItem[] = [
  {
    text: 'menu.dashboard',
    detail: 'dashboard.company_dashboard',
    icon: IconLayoutGrid,
    path: '/dashboard',
    // Asks for a right of its own on top of the gate. The next item has the same text, and
    // `detail` is what tells the two apart.
    isFor: () => can('dashboard', 'showCompanyDashboard'),
    itemClass: 'enterpriseDisplayNone',
  },
  {
    text: 'menu.dashboard',
    icon: IconLayoutDashboard,
    // A getter, because a plain value would be fixed when the module loads, whoever signs in
    // later. The gate is looked up by this same path, so the answer also decides which route is
    // checked. With `/` as path the entry does not become current everywhere: `isCurrent` compares
    // with `//`, which `/contacts/` does not begin with. The pattern covers both addresses, so a
    // root user standing at `/` sees it marked too.
    get path() {
      return isRoot() ? '/dashboardV2' : '/'
    },
    pages: /^\/(dashboardV2)?$/i,
    itemClass: 'dashboardResetGlobalVars',
  },
  {
    text: 'menu.contacts',
    icon: IconUsers,
    path: '/contacts',
    pages: /^\/contact(add$|\/)/,
    itemClass: 'contactMenu',
    onPhone: true,
  },
  {
    text: 'menu.companies',
    icon: IconBuilding,
    path: '/companies',
    pages: /^\/company(add$|\/)/,
    itemClass: 'companiesMenu',
    onPhone: true,
  },
  {
    text: 'menu.sale',
    icon: IconCashBanknote,
    opener: 'leadMenu',
    bar: 'leads_all',
    list: 'leadMenuCollapse',
    arrow: 'leadMenuIcon',
    onPhone: true,
    entries: [
      { text: 'menu.leads', path: '/leads', pages: /^\/lead(add$|\/)/ },
      { text: 'projectsAll', path: '/projects', pages: /^\/project(add$|\/)/ },
      { text: 'settings.webforms', path: '/webforms', pages: /^\/form(add$|\/)/ },
      { text: 'menu.products', path: '/products', pages: /^\/product(add$|History\/|\/)/ },
      { text: 'store', path: '/stores', pages: /^\/(addstore$|store\/)/ },
      { text: 'salesGoal', path: '/salesgoal/:id' },
    ],
  },
  { text: 'menu.tasks', icon: IconListCheck, path: '/task', itemClass: 'taskMenu', onPhone: true },
  {
    text: 'menu.mail',
    icon: IconMail,
    path: '/inbox',
    pages: /^\/emailView/,
    itemClass: 'inboxMenu',
    // Runs only after the gate has answered true, and counts on a signed-in person. The entry for
    // the email settings further down asks the same question, so change both together.
    isFor: () => canSendEmail(currentUser()!),
    // Only a number to show; it has no say in whether the entry is offered.
    count: () => TotalReceivedEmailsCount.findOne()?.count,
  },
  {
    text: 'menu.income_expense',
    icon: IconArrowsUpDown,
    opener: 'income-expense-menu',
    bar: 'expense-income',
    list: 'profitMenuCollapse',
    arrow: 'profitMenuIcon',
    entries: [
      { text: 'menu.reports', path: '/report/all', pages: /^\/report\//, itemClass: 'menu_phone_hide' },
      { text: 'menu.incomes', path: '/incomes/all', pages: /^\/incomes\//, itemClass: 'menu_phone_hide' },
      { text: 'menu.expenses', path: '/expenses/all', pages: /^\/expenses\//, itemClass: 'menu_phone_hide' },
    ],
  },
  {
    text: 'callHistory',
    icon: IconPhone,
    opener: 'callMenu',
    bar: 'call-callback',
    list: 'callMenuCollapse',
    arrow: 'callMenuIcon',
    count: missedCallbacks,
    entries: [
      {
        text: 'calls',
        path: '/call',
        itemClass: 'menu_phone_hide',
        // The call statistics below use the same condition, so that whoever sees the history also
        // passes it there.
        isFor: () => canSeeCallHistory(currentUser()!, currentRights()),
      },
      {
        text: 'callbackRequest',
        path: '/callbackList',
        itemClass: 'menu_phone_hide',
        // Also looks at the tenant, which is undefined as long as no such document is there. If
        // this entry and the one above are both refused, `offered` drops the whole group.
        isFor: () => canSeeCallbacks(currentUser()!, currentRights(), Tenants.findOne()),
        count: missedCallbacks,
      },
    ],
  },
  {
    text: 'messages',
    icon: IconMessages,
    opener: 'smsMenu',
    bar: 'sms-wz',
    list: 'smsMenuCollapse',
    arrow: 'smsMenuIcon',
    entries: [
      { text: 'smsHistory', path: '/sms', itemClass: 'menu_phone_hide', isFor: () => smsActive(currentUser()!) },
      { text: 'Wazzup', path: '/wazzupMessages', itemClass: 'menu_phone_hide', isFor: () => WzSettings.count() > 0 },
    ],
  },
  {
    text: 'menu.stats',
    icon: IconChartPie,
    opener: 'statisticMenu',
    bar: 'static',
    list: 'statisticMenuCollapse',
    arrow: 'statisticMenuIcon',
    entries: [
      { text: 'menu.leads', path: '/statistic/contract' },
      { text: 'addon.qif', path: '/statistic/funnel' },
      { text: 'menu.tasks', path: '/statistic/tasks' },
      { text: 'menu.products', path: '/statistic/services' },
      { text: 'menu.menbeler', path: '/statistic/sources' },
      {
        text: 'menu.kateqoriyalar',
        path: '/statistic/types',
        // One right out of each pair is enough, but both pairs must give one. Seeing the category
        // of companies and being allowed to show companies passes; seeing the category without a
        // right to show either kind of record does not.
        isFor: () =>
          (canSee('contacts', 'contactCategory') || canSee('companies', 'contactCategory')) &&
          (can('contacts', 'show') || can('companies', 'show')),
      },
      {
        text: 'menu.calls',
        path: '/statistic/calls',
        isFor: () => canSeeCallHistory(currentUser()!, currentRights()),
      },
      { text: 'menu.gonderilmisEmail', path: '/statistic/emails' },
      { text: 'menu.gonderilmisSms', path: '/statistic/sms' },
      { text: 'menu.income_expense', path: '/statistic/inc-exp' },
      { text: 'menu.by_users', path: '/statistic/employees', isFor: () => can('users', 'list') },
    ],
  },
  { text: 'menu.search', icon: IconSearch, path: '/search', itemClass: 'searchMenu' },
  { text: '_journal', icon: IconHistory, path: '/journal', itemClass: 'jurnalMenu' },
  {
    text: 'menu.settings',
    icon: IconSettings,
    opener: 'settingsMenu',
    bar: 'desktop_settings',
    list: 'settingsMenuCollapse',
    arrow: 'settingsMenuIcon',
    onPhone: true,
    entries: [
      { text: 'companySettings', path: '/settings/company', isFor: isRoot },
      { text: 'menu.istifadeci_qruplari', path: '/groups', isFor: isRoot, pages: /^\/usersgroup/ },
      { text: 'menu.personnel', path: '/users', pages: /^\/(adduser|user\/)/ },
      {
        text: 'sales_settings',
        path: '/settings/sales',
        pages: /^\/(pipeline|failreason|taxTypes|sizetypes|storetypes|(add)?(supplier|legalentity|branch))/,
      },
      { text: 'settings.expense_settings', path: '/settings/expenseSettings' },
      { text: 'menu.kateqoriyalar', path: '/categories' },
      { text: 'menu.menbeler', path: '/contactsources' },
      { text: 'menu.bolmeler', path: '/fields' },
      { text: 'menu.tag', path: '/tag' },
      {
        text: 'integrations',
        path: '/integrations',
        pages: /^\/(callSettings|callbackSettings|apiSettings|smssettings|ecommerce)/,
      },
      { text: 'menu.email_settings', path: '/emailSettings', isFor: () => canSendEmail(currentUser()!) },
    ],
  },
]

/** The forms that create something, behind "New". */
export const newEntries: MenuEntry[] = [
  { text: 'menu.lead', icon: IconBriefcase, path: '/leadadd' },
  { text: 'menu.contact', icon: IconUser, path: '/contactadd' },
  { text: 'menu.company', icon: IconBuilding, path: '/companyadd' },
  {
    text: 'menu.task',
    icon: IconListCheck,
    path: '/task',
    // The address is the same as that of the task list in the menu, so its gate cannot tell adding
    // from looking, and the right to add is asked for here. For the same reason `state` travels
    // with the link to tell the page what is wanted. Entries with an address of their own, such as
    // `/leadadd`, leave the decision to their gate.
    isFor: () => can('tasks', 'add'),
    itemClass: 'taskOpenAddNavbar',
    state: { add: true },
  },
  { text: 'report.income', icon: IconArrowDownLeft, path: '/incomes/add', isFor: () => can('incomes', 'show') },
  { text: 'report.expense', icon: IconArrowUpRight, path: '/expenses/add', isFor: () => can('expenses', 'show') },
  { text: 'menu.users', icon: IconUserPlus, path: '/adduser', isFor: isRoot },
  { text: 'menu.products', icon: IconPackage, path: '/productadd' },
]

/** Opens, on a phone, everything that has no place of its own along the bottom. */
export const phoneMenu = { text: 'menu.menu', icon: IconMenu2, opener: 'home', bar: 'phone_menu' } satisfies Opener
