/*
 * Joins the answers and the feeds of three telephony modules into one object each; of two equal
 * names, the later spread wins.
 */
import { callbackAnswers, callbackFeeds } from './callbackRequests'
import { callbackSettingsAnswers, callbackSettingsFeeds } from './callbackSettings'
import { callHistoryAnswers, callHistoryFeeds } from './callHistory'

export const telephonyAnswers = { ...callbackAnswers, ...callbackSettingsAnswers, ...callHistoryAnswers }

export const telephonyFeeds = { ...callbackFeeds, ...callbackSettingsFeeds, ...callHistoryFeeds }
