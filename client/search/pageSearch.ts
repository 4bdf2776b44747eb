import { onLogin } from 'client/platform/login'
import { can } from 'client/platform/rights'
import type { AnyRow } from 'client/record/list/cells'
import type { SearchForm } from 'client/record/search/controls'
import { FilterState } from 'client/record/search/filterState'
import { makeAutoObservable, observableRef } from 'mobx'
import type { SearchCriteria } from 'model/record/criteria'
import { type SearchedKind, searched } from './searchedKinds'

/** The search that was open last. */
let last: PageSearch | undefined
// The next person at this browser has not seen it.
onLogin(() => {
  last = undefined
})

/** Whoever steps back to the search page finds it as he left it. */
export function openPageSearch(isStepBack: boolean): PageSearch {
  if (!last || !isStepBack) last = new PageSearch()
  return last
}

/** What the search page looks for, what it has found and where the person is in it. */
export class PageSearch {
  filter?: FilterState<SearchForm<SearchedKind>> = undefined
  /** What the form asked for at its last search. */
  criteria?: SearchCriteria<SearchedKind> = undefined
  page = 1
  /** The form has changed since: a search is about to start. */
  isWaiting = false
  /** On a phone, a long form would push what was found out of sight. */
  isFolded = true
  total?: number = undefined
  /** They stand there again until a step back has brought the newest. */
  cards?: readonly AnyRow[] = undefined
  scrollTop = 0

  constructor() {
    makeAutoObservable(this, { criteria: observableRef, cards: false, scrollTop: false })
    if (can('contacts', 'show')) this.choose('contact')
  }

  choose(kind: SearchedKind) {
    this.filter = new FilterState(searched[kind].form, 'page')
    this.criteria = undefined
    this.isWaiting = false
    this.isFolded = true
    this.total = undefined
    this.cards = undefined
  }

  unfold() {
    this.isFolded = false
  }

  wait() {
    this.isWaiting = true
  }

  start() {
    this.isWaiting = false
    this.criteria = this.filter?.criteria()
    this.page = 1
  }

  turnTo(page: number) {
    this.page = page
  }

  count(total: number) {
    this.total = total
  }
}
