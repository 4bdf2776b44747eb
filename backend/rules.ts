import { accountAnswers, accountFeeds } from './accounts'
import { frameFeeds } from './frame'

/** Every rule of the back-end, each subsystem's from its own file. */
export const allAnswers = { ...accountAnswers }
export const allFeeds = { ...accountFeeds, ...frameFeeds }
