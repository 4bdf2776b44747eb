import { accountAnswers, accountFeeds } from './accounts'
import { cardAnswers, cardFeeds } from './cards'
import { companyAnswers, companyFeeds } from './companies'
import { contactAnswers, contactFeeds } from './contacts'
import { dictionaryAnswers, dictionaryFeeds } from './dictionaries'
import { exportAnswers } from './exports'
import { fileAnswers, fileFeeds } from './files'
import { filterAnswers, filterFeeds } from './filters'
import { frameFeeds } from './frame'
import { searchAnswers, searchFeeds } from './globalSearch'
import { importAnswers, importFeeds } from './imports'
import { noteAnswers, noteFeeds } from './notes'
import { notificationAnswers, notificationFeeds } from './notifications'
import { pickerAnswers, pickerFeeds } from './pickers'
import { productFeeds } from './products'
import { tableAnswers, tableFeeds } from './tableSettings'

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
