import { accountAnswers, accountFeeds } from './accounts/accounts'
import { noteAnswers, noteFeeds } from './activity/notes'
import { notificationAnswers, notificationFeeds } from './activity/notifications'
import { companyAnswers, companyFeeds } from './companies/companies'
import { contactAnswers, contactFeeds } from './contacts/contacts'
import { fileAnswers, fileFeeds } from './files/files'
import { frameFeeds } from './frame'
import { productFeeds } from './products/products'
import { cardAnswers, cardFeeds } from './record/cards'
import { dictionaryAnswers, dictionaryFeeds } from './record/dictionaries'
import { exportAnswers } from './record/exports'
import { filterAnswers, filterFeeds } from './record/filters'
import { searchAnswers, searchFeeds } from './record/globalSearch'
import { importAnswers, importFeeds } from './record/imports'
import { pickerAnswers, pickerFeeds } from './record/pickers'
import { tableAnswers, tableFeeds } from './record/tableSettings'

/** Every rule of the back-end, each subsystem's from its own file. */
export const allAnswers = {
  ...accountAnswers,
  ...dictionaryAnswers,
  ...pickerAnswers,
  ...fileAnswers,
  ...notificationAnswers,
  ...tableAnswers,
  ...contactAnswers,
  ...companyAnswers,
  ...cardAnswers,
  ...noteAnswers,
  ...exportAnswers,
  ...importAnswers,
  ...searchAnswers,
  ...filterAnswers,
}
export const allFeeds = {
  ...accountFeeds,
  ...dictionaryFeeds,
  ...pickerFeeds,
  ...fileFeeds,
  ...frameFeeds,
  ...notificationFeeds,
  ...tableFeeds,
  ...contactFeeds,
  ...companyFeeds,
  ...productFeeds,
  ...cardFeeds,
  ...noteFeeds,
  ...importFeeds,
  ...searchFeeds,
  ...filterFeeds,
}
