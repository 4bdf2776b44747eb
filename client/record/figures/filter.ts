import { currentUser } from 'client/platform/account'
import { now } from 'client/platform/clock'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { go, route } from 'client/platform/route'
import { language } from 'client/platform/texts'
import { ownCurrency, personName } from 'client/record/names'
import { pipelineName } from 'client/record/pipelines'
import { dateRangePresets, type Period, periodText, readPeriod, splitDateRange } from 'model/platform/dates'

/** By their names in the address. The empty text is a choice of its own, such as "all currencies"; nothing takes it back. */
type Changes = Record<string, string | undefined>

/**
 * What is chosen over a page of figures. It stands in the address, so Back, reload and a copied link show the same. Use it
 * inside an `observer`.
 */
export function useFigureFilter({
  mayChoosePerson = !!can('dashboard', 'showCompanyDashboard'),
  firstCurrency = ownCurrency(),
} = {}) {
  const address = route.query
  // Links of the home page say "mine" in their own way.
  const person = address.get('user') ?? (address.get('main') === 'true' ? currentUser()!._id : '')
  return {
    address,
    period: readPeriod(splitDateRange(address.get('dateInterval') ?? '')) ?? thisMonth(),
    /** Nobody for everybody. Whoever may not see the company's figures is led to his own. */
    user: person && !mayChoosePerson ? currentUser()!._id : person,
    mayChoosePerson,
    pipe: address.get('pipe') ?? '',
    currency: address.get('curr') ?? firstCurrency,
    change(changes: Changes) {
      // What was chosen a moment ago stands there already, though the page is still being drawn with it.
      const next = new URLSearchParams(route.query)
      for (const [name, value] of Object.entries(changes))
        if (value === undefined) next.delete(name)
        else next.set(name, value)
      void go(`${route.path}?${next}`, { replace: true })
    },
  }
}
export type FigureFilter = ReturnType<typeof useFigureFilter>

/** Says what is chosen where the selects are gone, as on a screen on the wall. */
export function useChosenText(
  isNeeded: boolean,
  { period, user, pipe }: Pick<FigureFilter, 'period' | 'user' | 'pipe'>,
) {
  useSubscription(isNeeded && !!user && 'thisComaniesResponsibleUsers')
  useSubscription(isNeeded && !!pipe && 'pipelineAll')
  return isNeeded
    ? [periodText(period), personName(user), pipelineName('deal', pipe)].filter(Boolean).join(', ')
    : undefined
}

/** Also after midnight of its last day: the page may stand open. */
const thisMonth = () => dateRangePresets(language.ofDates, now()).find(({ key }) => key === 'thisMonth') as Period
