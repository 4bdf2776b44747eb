import { answers, feeds } from 'backend/platform/answers'
import { taskMethods, taskPublications } from 'model/tasks/taskMethods'

export const taskAnswers = answers(taskMethods, {})

export const taskFeeds = feeds(taskPublications, {})
