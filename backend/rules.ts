import { accountAnswers, accountFeeds } from './accounts'
import { frameFeeds } from './frame'
import { notificationAnswers, notificationFeeds } from './notifications'

/** Every rule of the back-end, each subsystem's from its own file. */
export const allAnswers = { ...accountAnswers, ...notificationAnswers }
export const allFeeds = { ...accountFeeds, ...frameFeeds, ...notificationFeeds }
