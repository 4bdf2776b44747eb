import { answers, feeds } from 'backend/platform/answers'
import { channelMethods, channelPublications } from 'model/channels/channelMethods'

export const channelAnswers = answers(channelMethods, {})

export const channelFeeds = feeds(channelPublications, {})
