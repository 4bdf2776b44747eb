/*
 * Merges the method and publication maps of the subsystems into two flat objects, and derives from
 * them the types by which callers can be checked. Each part declares its own names with their
 * arguments and answers; here they are only spread together, so a new entry in a part that is
 * already listed needs no change here. All parts share one namespace per map: if two parts used
 * the same name, the later spread would replace the earlier one without a compile error.
 */
import { accountMethods, accountPublications } from './accounts/accounts'
import { framePublications } from './accounts/frame'
import { journalMethods, journalPublications } from './activity/journal'
import { noteMethods, notePublications } from './activity/noteMethods'
import { notificationMethods, notificationPublications } from './activity/notifications'
import { companyMethods, companyPublications } from './companies/companyMethods'
import { contactMethods, contactPublications } from './contacts/contactMethods'
import { companyFigures } from './dashboards/companyFigures'
import { dashboardMethods, dashboardPublications } from './dashboards/dashboardMethods'
import { dealMethods, dealPublications } from './deals/dealMethods'
import { offerMethods, offerPublications } from './deals/offerMethods'
import { fileMethods, filePublications } from './files/fileMethods'
import { financeMethods, financePublications } from './finance/financeMethods'
import { integrationMethods, integrationPublications } from './integrations/integrationMethods'
import { emailMethods, emailPublications } from './messaging/emailMethods'
import { messagingPublications } from './messaging/messagingMethods'
import { smsMethods, smsPublications } from './messaging/smsMethods'
import { whatsappMethods, whatsappPublications } from './messaging/whatsappMethods'
import { organisationMethods, organisationPublications } from './organisation/organisationMethods'
import { paymentMethods } from './payments/paymentMethods'
import { peopleMethods, peoplePublications } from './people/peopleMethods'
import type { AnswerOf, ArgsOf } from './platform/contract'
import { productMethods, productPublications } from './products/productMethods'
import { projectMethods, projectPublications } from './projects/projectMethods'
import { cardPublications } from './record/cardMethods'
import { dictionaryPublications } from './record/dictionaryMethods'
import { entryMethods } from './record/entryMethods'
import { filterMethods, filterPublications } from './record/filterMethods'
import { importMethods, importPublications } from './record/importMethods'
import { tableMethods, tablePublications } from './record/tableMethods'
import { salesSettingsMethods, salesSettingsPublications } from './salesSettings/salesSettingsMethods'
import { searchMethods, searchPublications } from './search/searchMethods'
import { statisticsPublications } from './statistics/statisticsMethods'
import { taskMethods, taskPublications } from './tasks/taskMethods'
import { exchangeSettingsMethods, exchangeSettingsPublications } from './telephony/exchangeSettings'
import { phoneMethods, phonePublications } from './telephony/phoneMethods'
import { telephonyMethods, telephonyPublications } from './telephony/telephonyMethods'

/** The whole contract, each subsystem's part from its own room. */
export const methods = {
  ...accountMethods,
  ...journalMethods,
  ...noteMethods,
  ...notificationMethods,
  ...integrationMethods,
  ...companyMethods,
  ...contactMethods,
  ...dashboardMethods,
  ...dealMethods,
  ...offerMethods,
  ...fileMethods,
  ...financeMethods,
  ...emailMethods,
  ...smsMethods,
  ...whatsappMethods,
  ...organisationMethods,
  ...paymentMethods,
  ...peopleMethods,
  ...productMethods,
  ...projectMethods,
  ...entryMethods,
  ...filterMethods,
  ...importMethods,
  ...tableMethods,
  ...salesSettingsMethods,
  ...searchMethods,
  ...taskMethods,
  ...exchangeSettingsMethods,
  ...phoneMethods,
  ...telephonyMethods,
}
/**
 * Keyed by publication name, apart from the methods, so a name here cannot collide with a
 * method's. Some parts stand in just one of the two maps: payments and entries bring methods only,
 * while the frame, cards, dictionaries and statistics bring publications only. `companyFigures` is
 * spread as it is, so its own keys become publication names.
 */
export const publications = {
  ...accountPublications,
  ...framePublications,
  ...journalPublications,
  ...notePublications,
  ...notificationPublications,
  ...integrationPublications,
  ...companyPublications,
  ...contactPublications,
  ...companyFigures,
  ...dashboardPublications,
  ...dealPublications,
  ...offerPublications,
  ...filePublications,
  ...financePublications,
  ...emailPublications,
  ...messagingPublications,
  ...smsPublications,
  ...whatsappPublications,
  ...organisationPublications,
  ...peoplePublications,
  ...productPublications,
  ...projectPublications,
  ...cardPublications,
  ...dictionaryPublications,
  ...filterPublications,
  ...importPublications,
  ...tablePublications,
  ...salesSettingsPublications,
  ...searchPublications,
  ...statisticsPublications,
  ...taskPublications,
  ...exchangeSettingsPublications,
  ...phonePublications,
  ...telephonyPublications,
}

/**
 * Taken from the value, so that the exact names and each one's own argument and answer types are
 * kept. Annotating `methods` with a general record type would widen the names to string, and
 * `MethodTaking` could no longer tell them apart.
 */
export type Methods = typeof methods
export type Publications = typeof publications

/** The names of all methods that take such arguments and give such an answer. */
export type MethodTaking<Args extends unknown[], Answer = unknown> = {
  /**
   * Each name is mapped to itself or to never, and the index by `keyof Methods` below turns the
   * result into a union, from which never vanishes. The two checks run in opposite directions: the
   * given arguments must fit what the method takes, and the method's answer must fit the one asked
   * for. So `MethodTaking<[], number>` has `allNotifyCount` but not `readAllNotify`, which answers
   * with a boolean. With `Answer` left at unknown, the arguments alone decide.
   */
  [Name in keyof Methods]: Args extends ArgsOf<Methods[Name]>
    ? AnswerOf<Methods[Name]> extends Answer
      ? Name
      : never
    : never
}[keyof Methods]
