import {
  clockAt,
  type DateInterval,
  endOfDay,
  momentOf,
  type Period,
  previousPeriod,
  readDate,
  splitDateRange,
  startOfDay,
} from 'model/platform/dates'

/** What is chosen above a dashboard. */
export interface DashboardFilter {
  /** "01.06.2020 - 30.06.2020" */
  dateInterval: string
  /** Nothing for all employees. */
  responsibleUser?: string | null
  currency?: string
}

/** Won, lost, or the empty text for every deal that began or ended in the period. */
type DealStatus = boolean | ''

export interface DealQuery {
  status?: boolean
  createdAt?: DateInterval
  endDay?: DateInterval
  $or?: [{ createdAt: DateInterval }, { endDay: DateInterval }]
  responsibleUser?: string
}

/** What the person may choose: somebody who is not a root user sees the own deals only. */
export const effectiveFilter = (
  filter: DashboardFilter,
  user: { _id: string; profile: { isRoot?: boolean } },
): DashboardFilter => (user.profile.isRoot ? filter : { ...filter, responsibleUser: user._id })

/** The deals, or projects, of the chosen period. Takes the effective filter. */
export const makeDashboardLeadQuery = (
  filter: DashboardFilter,
  status: DealStatus = '',
  wholeYear = false,
  byCreation = false,
): DealQuery => dealsOf(periodOf(filter, wholeYear), filter, status, byCreation)

/** The same deals of the period before, to compare with. */
export const makeDashboardLeadQueryReverse = (
  filter: DashboardFilter,
  status: DealStatus = '',
  wholeYear = false,
  byCreation = false,
): DealQuery => dealsOf(previousPeriod(periodOf(filter, wholeYear)), filter, status, byCreation)

function periodOf({ dateInterval }: DashboardFilter, wholeYear: boolean): Period {
  const now = clockAt(Date.now())
  if (wholeYear) return { start: momentOf(now.startOf('year')), end: momentOf(now.endOf('year')) }
  const [start, end] = splitDateRange(dateInterval).map(text => readDate(text))
  return {
    start: start ? startOfDay(start) : momentOf(now.startOf('month')),
    end: endOfDay(end ?? Date.now()),
  }
}

function dealsOf(period: Period, filter: DashboardFilter, status: DealStatus, byCreation: boolean): DealQuery {
  const inPeriod = { $gte: period.start, $lte: period.end }
  const query: DealQuery = status === '' ? {} : { status }
  if (byCreation) query.createdAt = inPeriod
  else if (status === '') query.$or = [{ createdAt: inPeriod }, { endDay: inPeriod }]
  else query.endDay = inPeriod
  if (filter.responsibleUser) query.responsibleUser = filter.responsibleUser
  return query
}
