import { answers, feeds } from 'backend/platform/answers'
import { salesSettingsMethods, salesSettingsPublications } from 'model/salesSettings/salesSettingsMethods'

export const salesSettingsAnswers = answers(salesSettingsMethods, {})

export const salesSettingsFeeds = feeds(salesSettingsPublications, {})
