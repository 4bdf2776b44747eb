import actions from './en/actions.json'
import addon from './en/addon.json'
import cateqory from './en/cateqory.json'
import company from './en/company.json'
import dashboard from './en/dashboard.json'
import emailSettings from './en/emailSettings.json'
import expense from './en/expense.json'
import hesabat from './en/hesabat.json'
import income from './en/income.json'
import lead from './en/lead.json'
import merchant from './en/merchant.json'
import notifications from './en/notifications.json'
import product from './en/product.json'
import project from './en/project.json'
import report from './en/report.json'
import rootTexts from './en/root.json'
import search from './en/search.json'
import sms from './en/sms.json'
import social from './en/social.json'
import sources from './en/sources.json'
import statistics from './en/statistics.json'
import table from './en/table.json'
import task from './en/task.json'
import validationErrors from './en/validationErrors.json'

/** Every English text by namespace. A new file in `en/` needs its two lines here. */
export const english = {
  ...rootTexts,
  actions,
  addon,
  cateqory,
  company,
  dashboard,
  emailSettings,
  expense,
  hesabat,
  income,
  lead,
  merchant,
  notifications,
  product,
  project,
  report,
  search,
  sms,
  social,
  sources,
  statistics,
  table,
  task,
  validationErrors,
}
