import { canSee, type Rights } from 'model/accounts/rights'
import { criteria, type SearchCriteria } from 'model/record/criteria'
import { type Criterion, rightOf } from 'model/record/criterion'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { Control, FilterContext, FilterValues } from './controls'
import { filterForms } from './filterForms'
import { isNothing } from './isNothing'

/** What a form searches: records of a kind, or other rows by controls of its own. */
export type Searched = RecordKind | readonly Control[]
export type CriteriaOf<Form extends Searched> = Form extends RecordKind ? SearchCriteria<Form> : object

/**
 * What a filter form asks for. Ask at an event, never while drawing: names that no tag has yet get new ids each time,
 * and a list would start again for ever.
 */
export function buildCriteria<Form extends Searched>(
  kind: Form,
  values: FilterValues,
  context: FilterContext,
): CriteriaOf<Form> {
  const parts = controlsFor(kind, context.host).map(control => {
    if (isThere(kind, control, values, context)) return control.ask(values, context)
    return control.absent ?? control.ask({}, context)
  })
  const search = Object.entries(Object.assign({}, ...parts) as FilterValues)
  if (kind !== 'task') return Object.fromEntries(search.filter(([, value]) => value !== undefined)) as never
  // The search for tasks names only what is asked.
  const asked = [...search, ['responsibleUser', context.taskUser] as const]
  return Object.fromEntries(asked.filter(([, value]) => !isNothing(value))) as never
}

const controlsFor = (kind: Searched, host: FilterContext['host']): readonly Control[] =>
  (typeof kind === 'string' ? filterForms[kind] : kind).filter(({ hosts }) => !hosts || hosts.includes(host))

/** The controls that this person finds in the form as it is filled in now. */
export const shownControls = (kind: Searched, values: FilterValues, context: FilterContext): Control[] =>
  controlsFor(kind, context.host).filter(
    control => isThere(kind, control, values, context) && !(control.isListOnly && context.boardPipeline),
  )

function isThere(
  kind: Searched,
  { key, isOpen, needs, when }: Control,
  values: FilterValues,
  context: FilterContext,
): boolean {
  const { rights } = context
  return !!(isOpen || seesField(kind, key, rights)) && (!needs || !!needs(rights)) && (!when || when(values, context))
}

function seesField(kind: Searched, key: string, rights: Rights) {
  // Other rows have no rights for single fields.
  if (typeof kind !== 'string') return true
  const keys: Record<string, Criterion> = criteria[kind]
  return canSee(rights, recordKinds[kind].module, rightOf(keys[key]!))
}

/** The form in which a list that was opened with criteria, as from a dashboard, shows what it looks for. */
export function valuesOf(kind: Searched, search: object = {}, context: FilterContext): FilterValues {
  const asked = search as FilterValues
  const held = controlsFor(kind, context.host).flatMap(({ key, input, entries = [], ask }) => {
    if (asked[key] === undefined || input === 'record') return []
    if (typeof asked[key] === 'string') return [[key, asked[key]]]
    const same = JSON.stringify({ [key]: asked[key] })
    return entries
      .filter(([value]) => JSON.stringify(ask({ [key]: value }, context)) === same)
      .map(([value]) => [key, value])
  })
  return Object.fromEntries(held)
}

/** The form after a change. Whatever another choice takes away is empty when it comes back. */
export function withValue(
  kind: Searched,
  values: FilterValues,
  { key, input }: Control,
  value: unknown,
  context: FilterContext,
): FilterValues {
  // The stage may be one of another pipeline.
  const changed: FilterValues = { ...values, [key]: value, ...(input === 'pipeline' && { lead_line: '' }) }
  const kept: Record<string, unknown> = {}
  for (const control of controlsFor(kind, context.host))
    if (control.key in changed && isThere(kind, control, kept, context)) kept[control.key] = changed[control.key]
  return kept
}
