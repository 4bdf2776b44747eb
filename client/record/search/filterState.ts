import { Tags, User_Settings_Fields } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { makeAutoObservable, observableRef } from 'mobx'
import type { SearchCriteria } from 'model/criteria'
import { type RecordKind, recordKinds } from 'model/recordKinds'
import { buildCriteria, shownControls, withValue } from './buildCriteria'
import type { Control, FilterContext, FilterHost, FilterValues } from './controls'

type Surroundings = Pick<FilterContext, 'boardPipeline' | 'taskUser'>

/** One filter form: what stands in it, and what it asks for. The screen that holds it decides when to search. */
export class FilterState<Kind extends RecordKind = RecordKind> {
  constructor(
    readonly kind: Kind,
    readonly host: FilterHost,
    public values: FilterValues = {},
    private readonly surroundings: () => Surroundings = () => ({}),
  ) {
    makeAutoObservable(this, { values: observableRef, kind: false, host: false, criteria: false })
  }

  private get context(): FilterContext {
    const type = recordKinds[this.kind].customFields
    return {
      host: this.host,
      rights: currentRights(),
      tags: Tags.find(),
      definitions: User_Settings_Fields.findOne({ type })?.settings ?? [],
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

  empty() {
    this.values = {}
  }

  /** At an event, never while drawing: see `buildCriteria`. */
  criteria(): SearchCriteria<Kind> {
    return buildCriteria(this.kind, this.values, this.context)
  }
}
