import { callHistoryAnswers, callHistoryFeeds } from './callHistory'

export const telephonyAnswers = { ...callHistoryAnswers }

export const telephonyFeeds = { ...callHistoryFeeds }
