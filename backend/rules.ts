import { accountAnswers, accountFeeds } from './accounts'
import { companyAnswers, companyFeeds } from './companies'
import { contactAnswers, contactFeeds } from './contacts'
import { dictionaryAnswers, dictionaryFeeds } from './dictionaries'
import { fileAnswers, fileFeeds } from './files'
import { frameFeeds } from './frame'
import { notificationAnswers, notificationFeeds } from './notifications'
import { pickerAnswers, pickerFeeds } from './pickers'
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
}
