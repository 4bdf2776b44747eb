import { accountAnswers, accountFeeds } from './accounts'
import { fileAnswers, fileFeeds } from './files'
import { frameFeeds } from './frame'
import { notificationAnswers, notificationFeeds } from './notifications'

/** Every rule of the back-end, each subsystem's from its own file. */
export const allAnswers = { ...accountAnswers, ...fileAnswers, ...notificationAnswers }
export const allFeeds = { ...accountFeeds, ...fileFeeds, ...frameFeeds, ...notificationFeeds }
