import { Tags } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { customFieldsOf } from 'client/record/customFields'
import type { ListSearch } from 'client/record/list/listSearch'
import { makeAutoObservable, observableRef } from 'mobx'
import { recordKinds } from 'model/record/recordKinds'
import { buildCriteria, type CriteriaOf, shownControls, valuesOf, withValue } from './buildCriteria'
import { type Control, type FilterContext, type FilterHost, type FilterValues, kindOf, type Searched } from './controls'

type Surroundings = Pick<FilterContext, 'boardPipeline' | 'taskUser'>

/** One filter form: what stands in it, and what it asks for. The screen that holds it decides when to search. */
export class FilterState<Form extends Searched = Searched> {
  values: FilterValues = {}

  constructor(
    readonly form: Form,
    readonly host: FilterHost,
    private readonly surroundings: () => Surroundings = () => ({}),
  ) {
    makeAutoObservable(this, { values: observableRef, form: false, host: false, criteria: false })
  }

  get kind() {
    return kindOf(this.form)
  }

  private get context(): FilterContext {
    return {
      host: this.host,
      rights: currentRights(),
      tags: Tags.find(),
      definitions: customFieldsOf(this.kind),
      now: new Date(),
      ...this.surroundings(),
    }
  }

  get controls(): Control[] {
    return shownControls(this.form, this.values, this.context)
  }

  /** Whether it is the name of the records themselves: most searches ask for it. */
  isOwnName({ key, isName = false }: Control): boolean {
    return isName || (!!this.kind && key === recordKinds[this.kind].nameField)
  }

  change(control: Control, value: unknown) {
    this.values = withValue(this.form, this.values, control, value, this.context)
  }

  /** Shows what a list looks for already. */
  startWith(criteria: object) {
    this.values = valuesOf(this.form, criteria, this.context)
  }

  /** Ask for them at an event, never while drawing: see `buildCriteria`. */
  criteria(): CriteriaOf<Form> {
    return buildCriteria(this.form, this.values, this.context)
  }
}

/** The form of a list, which says what that looks for. */
export function filterOf(search: ListSearch): FilterState {
  const askedFor = () => search.criteria as { responsibleUser?: string } | undefined
  const filter = new FilterState(search.searched, 'panel', () => ({
    boardPipeline: search.boardPipeline,
    taskUser: askedFor()?.responsibleUser,
  }))
  // A saved filter has other fields, though some are called like those of a record.
  if (search.criteria && !search.appliedFilter) filter.startWith(search.criteria)
  return filter
}
