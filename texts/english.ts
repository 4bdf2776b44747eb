import accountStates from './en/accountStates.json'
import accounts from './en/accounts.json'
import actions from './en/actions.json'
import addon from './en/addon.json'
import board from './en/board.json'
import cateqory from './en/cateqory.json'
import company from './en/company.json'
import contact from './en/contact.json'
import dashboard from './en/dashboard.json'
import email from './en/email.json'
import emailSettings from './en/emailSettings.json'
import emails from './en/emails.json'
import expense from './en/expense.json'
import fields from './en/fields.json'
import income from './en/income.json'
import lead from './en/lead.json'
import menu from './en/menu.json'
import merchant from './en/merchant.json'
import notifications from './en/notifications.json'
import offer from './en/offer.json'
import product from './en/product.json'
import profile from './en/profile.json'
import project from './en/project.json'
import report from './en/report.json'
import rootTexts from './en/root.json'
import search from './en/search.json'
import settings from './en/settings.json'
import sms from './en/sms.json'
import social from './en/social.json'
import sources from './en/sources.json'
import statistics from './en/statistics.json'
import table from './en/table.json'
import task from './en/task.json'
import taskReminder from './en/taskReminder.json'
import users from './en/users.json'
import validationErrors from './en/validationErrors.json'

/** Every English text by namespace. A new file in `en/` needs its two lines here. */
export const english = {
  ...rootTexts,
  accountStates,
  accounts,
  actions,
  addon,
  board,
  cateqory,
  company,
  contact,
  dashboard,
  email,
  emailSettings,
  emails,
  expense,
  fields,
  income,
  lead,
  menu,
  merchant,
  notifications,
  offer,
  product,
  profile,
  project,
  report,
  search,
  settings,
  sms,
  social,
  sources,
  statistics,
  table,
  task,
  taskReminder,
  users,
  validationErrors,
}
