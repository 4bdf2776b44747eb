import { callHistoryMethods, callHistoryPublications } from './callHistory'

export const telephonyMethods = { ...callHistoryMethods }

export const telephonyPublications = { ...callHistoryPublications }
