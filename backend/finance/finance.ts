import { answers, feeds } from 'backend/platform/answers'
import { financeMethods, financePublications } from 'model/finance/financeMethods'

export const financeAnswers = answers(financeMethods, {})

export const financeFeeds = feeds(financePublications, {})
