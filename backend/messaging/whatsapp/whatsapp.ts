import { answers, feeds } from 'backend/platform/answers'
import { whatsappMethods, whatsappPublications } from 'model/messaging/whatsappMethods'

export const whatsappAnswers = answers(whatsappMethods, {})

export const whatsappFeeds = feeds(whatsappPublications, {})
