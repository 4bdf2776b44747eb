import actions from './en/actions.json'
import addon from './en/addon.json'
import amiErrors from './en/amiErrors.json'
import authorisation from './en/authorisation.json'
import board from './en/board.json'
import cateqory from './en/cateqory.json'
import company from './en/company.json'
import contact from './en/contact.json'
import dashboard from './en/dashboard.json'
import editor from './en/editor.json'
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
import publicCallback from './en/publicCallback.json'
import publicForm from './en/publicForm.json'
import report from './en/report.json'
import rootTexts from './en/root.json'
import search from './en/search.json'
import settings from './en/settings.json'
import sms from './en/sms.json'
import social from './en/social.json'
import softphone from './en/softphone.json'
import sources from './en/sources.json'
import statistics from './en/statistics.json'
import table from './en/table.json'
import task from './en/task.json'
import taskReminder from './en/taskReminder.json'
import telephony from './en/telephony.json'
import users from './en/users.json'
import webForm from './en/webForm.json'
import whatsapp from './en/whatsapp.json'

/** All other English texts by namespace; they come with the signed-in pages. A new file in `en/` needs its two lines here. */
export const english = {
  ...rootTexts,
  actions,
  addon,
  amiErrors,
  authorisation,
  board,
  cateqory,
  company,
  contact,
  dashboard,
  editor,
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
  publicCallback,
  publicForm,
  report,
  search,
  settings,
  sms,
  social,
  softphone,
  sources,
  statistics,
  table,
  task,
  taskReminder,
  telephony,
  users,
  webForm,
  whatsapp,
}
