/** What is chosen above a dashboard. */
export interface DashboardFilter {
  /** "01.06.2020 - 30.06.2020" */
  dateInterval: string
  /** Nothing for all employees. */
  responsibleUser?: string | null
  currency?: string
}

/** What the person may choose: somebody who is not a root user sees the own deals only. */
export const effectiveFilter = (
  filter: DashboardFilter,
  user: { _id: string; profile: { isRoot?: boolean } },
): DashboardFilter => (user.profile.isRoot ? filter : { ...filter, responsibleUser: user._id })
