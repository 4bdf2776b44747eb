import { monthOf, SalesGoalRecord } from 'model/people/goals'
import { defaultCurrencyId } from 'model/platform/codes'
import { clockAt, showDate } from 'model/platform/dates'
import { numbered, saved } from './chance'

/** What each seller should bring in the first month of a year; it grows from month to month. */
const firstGoals = { manager: 20_000, seller: 25_000, murad: 25_000 }

/** The goals of this year, up to this month. */
export function foundGoals() {
  const now = clockAt(Date.now())
  return Object.entries(firstGoals).flatMap(([username, first]) =>
    numbered(now.month() + 1, index => {
      const monthAndYear = now.month(index).date(1).format('MM.YYYY')
      const { start, end } = monthOf(monthAndYear)
      return saved(SalesGoalRecord, {
        _id: `demoGoal${index + 1}of${username}`,
        name: index === 11 ? 'Bayram satışları' : `${monthNamed(start)} planı`,
        assigned: `demoUser${username}`,
        amount: first + index * 1000,
        currency: defaultCurrencyId,
        count: 2 + Math.floor(index / 4),
        monthAndYear,
        startOf: start,
        endOf: end,
      })
    }),
  )
}

const monthNamed = (date: Date) => showDate(date, 'MMMM', 'az').replace(/^./, letter => letter.toLocaleUpperCase('az'))
