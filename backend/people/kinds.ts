/*
 * Declares the table of sales goals under the name salesGoal.
 */
import { kind } from 'backend/platform/kinds'
import type { SalesGoalRecord } from 'model/people/goals'

export const SalesGoals = kind<SalesGoalRecord>('salesGoal')
