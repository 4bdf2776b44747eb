import type { Methods, Publications } from 'model/api'
import { accountAnswers, accountFeeds } from './accounts/accounts'
import { journalAnswers, journalFeeds } from './activity/journal'
import { noteAnswers, noteFeeds } from './activity/notes'
import { notificationAnswers, notificationFeeds } from './activity/notifications'
import { companyAnswers, companyFeeds } from './companies/companies'
import { contactAnswers, contactFeeds } from './contacts/contacts'
import { companyFigureFeeds } from './dashboards/company'
import { dashboardFeeds } from './dashboards/dashboards'
import { dashboardAnswers } from './dashboards/widgets'
import { dealAnswers, dealFeeds } from './deals/deals'
import { offerAnswers, offerFeeds } from './deals/offers'
import { fileAnswers, fileFeeds } from './files/files'
import { financeAnswers, financeFeeds } from './finance/finance'
import { frameFeeds } from './frame'
import { integrationAnswers, integrationFeeds } from './integrations/integrations'
import { emailAnswers, emailFeeds } from './messaging/email/email'
import { messagingFeeds } from './messaging/messaging'
import { smsAnswers, smsFeeds } from './messaging/sms/sms'
import { whatsappAnswers, whatsappFeeds } from './messaging/whatsapp/whatsapp'
import { organisationAnswers, organisationFeeds } from './organisation/organisation'
import { paymentAnswers } from './payments/payments'
import { peopleAnswers, peopleFeeds } from './people/people'
import type { Answers, Feeds } from './platform/answers'
import { productAnswers, productFeeds } from './products/products'
import { projectAnswers, projectFeeds } from './projects/projects'
import { cardFeeds } from './record/cards'
import { dictionaryFeeds } from './record/dictionaries'
import { entryAnswers } from './record/dictionaryEntries'
import { importAnswers, importFeeds } from './record/imports'
import { filterAnswers, filterFeeds } from './record/savedFilters'
import { tableAnswers, tableFeeds } from './record/tableSettings'
import { salesSettingsAnswers, salesSettingsFeeds } from './salesSettings/salesSettings'
import { searchAnswers, searchFeeds } from './search/globalSearch'
import { statisticsFeeds } from './statistics/statistics'
import { taskAnswers, taskFeeds } from './tasks/tasks'
import { exchangeSettingsAnswers, exchangeSettingsFeeds } from './telephony/exchangeSettings'
import { phoneAnswers, phoneFeeds } from './telephony/phone'
import { telephonyAnswers, telephonyFeeds } from './telephony/telephony'

/** Every rule of the back-end, each subsystem's from its own room. */
export const rules = {
  answers: {
    ...accountAnswers,
    ...journalAnswers,
    ...noteAnswers,
    ...notificationAnswers,
    ...integrationAnswers,
    ...companyAnswers,
    ...contactAnswers,
    ...dashboardAnswers,
    ...dealAnswers,
    ...offerAnswers,
    ...fileAnswers,
    ...financeAnswers,
    ...emailAnswers,
    ...smsAnswers,
    ...whatsappAnswers,
    ...organisationAnswers,
    ...paymentAnswers,
    ...peopleAnswers,
    ...productAnswers,
    ...projectAnswers,
    ...entryAnswers,
    ...filterAnswers,
    ...importAnswers,
    ...tableAnswers,
    ...salesSettingsAnswers,
    ...searchAnswers,
    ...taskAnswers,
    ...exchangeSettingsAnswers,
    ...phoneAnswers,
    ...telephonyAnswers,
  } satisfies Answers<Methods>,
  feeds: {
    ...accountFeeds,
    ...frameFeeds,
    ...journalFeeds,
    ...noteFeeds,
    ...notificationFeeds,
    ...integrationFeeds,
    ...companyFeeds,
    ...contactFeeds,
    ...companyFigureFeeds,
    ...dashboardFeeds,
    ...dealFeeds,
    ...offerFeeds,
    ...fileFeeds,
    ...financeFeeds,
    ...emailFeeds,
    ...messagingFeeds,
    ...smsFeeds,
    ...whatsappFeeds,
    ...organisationFeeds,
    ...peopleFeeds,
    ...productFeeds,
    ...projectFeeds,
    ...cardFeeds,
    ...dictionaryFeeds,
    ...filterFeeds,
    ...importFeeds,
    ...tableFeeds,
    ...salesSettingsFeeds,
    ...searchFeeds,
    ...statisticsFeeds,
    ...taskFeeds,
    ...exchangeSettingsFeeds,
    ...phoneFeeds,
    ...telephonyFeeds,
  } satisfies Feeds<Publications>,
}
