/*
 * Merges the methods and the publications of call-backs, their settings and the call history into
 * one object each; of equal keys the later spread wins.
 */
import { callbackMethods, callbackPublications } from './callbackMethods'
import { callbackSettingsMethods, callbackSettingsPublications } from './callbackSettings'
import { callHistoryMethods, callHistoryPublications } from './callHistory'

export const telephonyMethods = { ...callbackMethods, ...callbackSettingsMethods, ...callHistoryMethods }

export const telephonyPublications = {
  ...callbackPublications,
  ...callbackSettingsPublications,
  ...callHistoryPublications,
}
