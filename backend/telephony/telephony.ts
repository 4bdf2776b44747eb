import { answers, feeds } from 'backend/platform/answers'
import { telephonyMethods, telephonyPublications } from 'model/telephony/telephonyMethods'

export const telephonyAnswers = answers(telephonyMethods, {})

export const telephonyFeeds = feeds(telephonyPublications, {})
