import { answers, feeds } from 'backend/platform/answers'
import { organisationMethods, organisationPublications } from 'model/organisation/organisationMethods'

export const organisationAnswers = answers(organisationMethods, {})

export const organisationFeeds = feeds(organisationPublications, {})
