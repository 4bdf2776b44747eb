/*
 * Keeps the monthly sales goals and lists them. Adding and editing need an administrator, fill in
 * the bounds of the month through withDates and pass mustBeFirst before anything is stored. The
 * lists ask for no right themselves, so their callers have to.
 */
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { store } from 'backend/record/newRecords'
import { CallError } from 'live/CallError'
import { monthOf, SalesGoalRecord } from 'model/people/goals'
import type { GoalForm } from 'model/people/peopleMethods'
import { clean } from 'model/platform/schema'
import type { z } from 'zod'
import { SalesGoals } from './kinds'

/** A person has one goal of each type in a month. */
function mustBeFirst(me: Me, { _id, assigned, goalType, monthAndYear }: SalesGoalRecord) {
  // The goal itself is left out, or an edit would collide with its own stored state.
  const others = me.lookUp(SalesGoals, 'assigned', assigned).filter(goal => goal._id !== _id)
  if (others.some(goal => goal.goalType === goalType && goal.monthAndYear === monthAndYear))
    throw new CallError('already_exists_salesGoal', 'monthAndYear')
}

const withDates = <Goal extends { monthAndYear: string }>(goal: Goal) => {
  // For 02.2031 the end is the last millisecond of 28 February.
  const { start, end } = monthOf(goal.monthAndYear)
  return { ...goal, startOf: start, endOf: end }
}

export function addGoal(me: Me, form: z.infer<typeof GoalForm>): true {
  // The currency stands behind the form and so overrides one that was sent.
  const goal = clean(SalesGoalRecord, withDates({ ...form, currency: me.needsRoot().tenant.currency }))
  mustBeFirst(me, goal)
  store(me, SalesGoals, goal)
  return true
}

export function editGoal(me: Me, id: string, changes: Partial<z.infer<typeof GoalForm>>): true {
  const before = me.needsRoot().wants(SalesGoals, id)
  // The dates are derived after merging, so a changed month moves both of them.
  const goal = withDates({ ...before, ...changes })
  checkLinks(me, SalesGoals, goal, before)
  mustBeFirst(me, goal)
  return me.change(SalesGoals, id, goal)
}

/** The goals of months that have not begun. */
export const comingGoalsOf = (me: Me, userId: string) =>
  me.lookUp(SalesGoals, 'assigned', userId).filter(({ startOf }) => startOf! > new Date())

/** Who has left, and has goals all the same. */
export function formerSellers(me: Me) {
  const present = new Set(me.colleagues().map(({ _id }) => _id))
  const assigned = new Set(me.find(SalesGoals).map(({ assigned }) => assigned))
  return [...assigned].filter(id => !present.has(id)).map(_id => ({ _id }))
}

export const goalsOf = (me: Me, userId: string) =>
  me.lookUp(SalesGoals, 'assigned', userId).sort((a, b) => Number(b.startOf) - Number(a.startOf))
