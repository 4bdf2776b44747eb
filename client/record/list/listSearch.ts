import { onLogin } from 'client/platform/login'
import { kindOf, type Searched } from 'client/record/search/controls'
import type { FilterState } from 'client/record/search/filterState'
import { isNothing } from 'client/record/search/isNothing'
import type { Document } from 'live/selector'
import { makeAutoObservable, observable, observableRef } from 'mobx'
import type { AppliedFilter, SearchCriteria } from 'model/record/criteria'
import type { FilterCondition, SavedFilter } from 'model/record/filters'
import type { RecordKind } from 'model/record/recordKinds'

/** What was typed in the search panel, or a saved filter in its place. */
export type ListCriteria = SearchCriteria<RecordKind> | AppliedFilter

/** Back-ends refuse what they do not know from tabs that are older than they are. */
const asked = ({ _id, mainType, ...condition }: FilterCondition) => condition

/** The list of each kind that was open last: the next one opens at the same place. */
const lastOpen = new Map<Searched, ListSearch>()
// The next person at this browser has not seen them.
onLogin(() => lastOpen.clear())
// Whoever steps back and finds all records there, in place of those that he has searched, may write to everybody.
window.addEventListener('renewal', event => {
  if ([...lastOpen.values()].some(search => search.isNarrowed || search.appliedFilter || search.page > 1))
    event.preventDefault()
})

/**
 * Whoever steps back to a list finds it as he left it; opened anew, it keeps its place alone. A link may lead to certain
 * records, and then to the first of them.
 */
export function openListSearch(
  searched: Searched,
  isStepBack: boolean,
  { criteria, isLed = false }: { criteria?: ListCriteria; isLed?: boolean } = {},
): ListSearch {
  const last = lastOpen.get(searched)
  last?.untick()
  if (last && isStepBack) return last
  const search = new ListSearch(searched, isLed ? undefined : last)
  search.criteria = criteria
  if (!isLed) search.first = criteria
  lastOpen.set(searched, search)
  return search
}

/** Where somebody was in a list. */
type ListPlace = Pick<ListSearch, 'page' | 'scrollTop' | 'boardPlaces'>

/**
 * What one list screen looks for, where the person is in it and what is ticked; its search panel, saved filters and
 * dialogs share it.
 */
export class ListSearch {
  criteria?: ListCriteria = undefined
  /** The same as the search panel says it, which may ask for nothing; missing where something else has narrowed the list. */
  words?: string = undefined
  /** The saved filter that is in force, as it was when it was put on. */
  appliedFilter?: Pick<SavedFilter, '_id' | 'name'> = undefined
  /** What the list opened with: nobody has searched for it. */
  first?: ListCriteria = undefined
  /** The pipeline that a board shows while it stands in place of the list. */
  boardPipeline?: string = undefined
  /** Whose records the board shows, and in which currency; nothing chosen: everybody's, in the company's own. */
  boardPerson = 'none'
  boardCurrency = ''
  page: number
  scrollTop: number
  /** How far the board and each of its columns have been scrolled, by their names in the page. */
  readonly boardPlaces: Map<string, number>
  readonly selection = observable.set<string>()
  /** How many records fit; nothing until it is known. */
  total?: number = undefined
  /** Those on screen. They stand there again until a step back has brought the newest. */
  rows: readonly Document[] = []
  /** The search panel's form, with all that stands in it. */
  form?: FilterState = undefined
  /** Counts the resets: what was typed for the search is gone with each. */
  resets = 0

  constructor(
    readonly searched: Searched,
    { page = 1, scrollTop = 0, boardPlaces = new Map() }: Partial<ListPlace> = {},
  ) {
    this.page = page
    this.scrollTop = scrollTop
    this.boardPlaces = boardPlaces
    makeAutoObservable(this, {
      searched: false,
      kind: false,
      criteria: observableRef,
      first: false,
      scrollTop: false,
      boardPlaces: false,
      rows: false,
      form: false,
    })
  }

  get kind() {
    return kindOf(this.searched)
  }

  /** What a board looks for: the same, but for saved filters, which are of the list alone. */
  get boardCriteria(): ListCriteria {
    return (!this.appliedFilter && this.criteria) || {}
  }

  /** Whether somebody has left anything out with the search panel. */
  get isNarrowed(): boolean {
    if (this.appliedFilter || this.criteria === this.first) return false
    return this.words === undefined ? !Object.values(this.criteria ?? {}).every(isNothing) : this.words !== ''
  }

  count(total: number) {
    this.total = total
  }

  /** Besides the search, as it is chosen over the board itself. */
  showOnBoard({ person = this.boardPerson, currency = this.boardCurrency }) {
    this.boardPerson = person
    this.boardCurrency = currency
  }

  untick() {
    this.selection.clear()
  }

  turnTo(page: number) {
    this.page = page
    this.scrollTop = 0
    this.untick()
  }

  search(criteria: ListCriteria, words?: string) {
    this.criteria = criteria
    this.words = words
    this.appliedFilter = undefined
    this.turnTo(1)
  }

  apply({ _id, name, allConditions, anyConditions }: SavedFilter) {
    this.search({
      filterSearch: true,
      allConditions: allConditions.map(asked),
      anyConditions: anyConditions.map(asked),
    })
    this.appliedFilter = { _id, name }
  }

  /** Takes the criteria away; the page stays. */
  reset() {
    this.criteria = undefined
    this.words = undefined
    this.appliedFilter = undefined
    this.form = undefined
    this.untick()
    this.resets++
  }
}
