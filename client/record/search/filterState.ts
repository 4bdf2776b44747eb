import { Tags } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { customFieldsOf } from 'client/record/customFields'
import { makeAutoObservable, observableRef } from 'mobx'
import { buildCriteria, type CriteriaOf, type Searched, shownControls, valuesOf, withValue } from './buildCriteria'
import type { Control, FilterContext, FilterHost, FilterValues } from './controls'

type Surroundings = Pick<FilterContext, 'boardPipeline' | 'taskUser'>

/** One filter form: what stands in it, and what it asks for. The screen that holds it decides when to search. */
export class FilterState<Form extends Searched = Searched> {
  values: FilterValues = {}

  constructor(
    readonly kind: Form,
    readonly host: FilterHost,
    private readonly surroundings: () => Surroundings = () => ({}),
  ) {
    makeAutoObservable(this, { values: observableRef, kind: false, host: false, criteria: false })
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
    return shownControls(this.kind, this.values, this.context)
  }

  change(control: Control, value: unknown) {
    this.values = withValue(this.kind, this.values, control, value, this.context)
  }

  /** Shows what a list looks for already. */
  startWith(criteria: object) {
    this.values = valuesOf(this.kind, criteria, this.context)
  }

  /** At an event, never while drawing: see `buildCriteria`. */
  criteria(): CriteriaOf<Form> {
    return buildCriteria(this.kind, this.values, this.context)
  }
}
