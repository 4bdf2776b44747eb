import { currentUser } from 'client/platform/account'
import { useFigureFilter } from 'client/record/figures/filter'
import type { FigureQuery } from 'model/statistics/statistics'

/**
 * What is chosen over the cards. Administrators choose whose figures they see, everybody else sees his own. Use it inside
 * an `observer`.
 */
export function useDashboardFilter() {
  const { _id, profile } = currentUser()!
  const filter = useFigureFilter({ mayChoosePerson: !!profile.isRoot })
  const user = profile.isRoot ? filter.user : _id
  const query: FigureQuery = {
    dateInterval: filter.period,
    user,
    // Left out, it is the company's own, which may not have arrived yet.
    currency: filter.address.get('curr') ?? undefined,
  }
  // A pipeline waits in the address for the company's page.
  return { ...filter, user, pipe: '', query }
}
export type DashboardFilter = ReturnType<typeof useDashboardFilter>

/** What in an address belongs to the filter. */
const names = ['dateInterval', 'user', 'curr', 'pipe']

/** The card whose records are shown: it stands there by its id alone, as in "?wonLeadsWidget". */
export const openedCard = (address: URLSearchParams): string | undefined =>
  [...address].find(([name, value]) => value === '' && !names.includes(name))?.[0]

/** The way to the records of a card, with the same filter; without one, back to all of them. */
export function linkToCard(
  id: string | undefined,
  address: URLSearchParams,
  more: Record<string, string> = {},
): string {
  const chosen = new URLSearchParams(names.flatMap(name => (address.has(name) ? [[name, address.get(name)!]] : [])))
  for (const [name, value] of Object.entries(more)) chosen.set(name, value)
  return ['/dashboardV2', [id, `${chosen}`].filter(Boolean).join('&')].filter(Boolean).join('?')
}
