import { route } from 'client/platform/route'

/** The address of another page of figures, which shows the same time. */
export function withPeriod(path: string): string {
  const dateInterval = route.query.get('dateInterval')
  return dateInterval ? `${path}?${new URLSearchParams({ dateInterval })}` : path
}
