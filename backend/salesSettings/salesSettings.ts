/*
 * Joins the answers for own fields, groups and pipelines under one set of methods, and the feeds
 * of the first two; of two equal names the later would win.
 */
import { answers, feeds } from 'backend/platform/answers'
import { salesSettingsMethods, salesSettingsPublications } from 'model/salesSettings/salesSettingsMethods'
import { customFieldAnswers, customFieldFeeds } from './customFields'
import { groupAnswers, groupFeeds } from './groups'
import { pipelineAnswers } from './pipelines'

export const salesSettingsAnswers = answers(salesSettingsMethods, {
  ...customFieldAnswers,
  ...groupAnswers,
  ...pipelineAnswers,
})

export const salesSettingsFeeds = feeds(salesSettingsPublications, { ...customFieldFeeds, ...groupFeeds })
