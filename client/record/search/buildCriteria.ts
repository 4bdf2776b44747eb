import { canSee } from 'model/accounts/rights'
import { criteria, type SearchCriteria } from 'model/record/criteria'
import { type Criterion, rightOf } from 'model/record/criterion'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { Control, FilterContext, FilterValues } from './controls'
import { filterForms } from './filterForms'
import { isNothing } from './isNothing'

/**
 * What a filter form asks for. Ask at an event, never while drawing: names that no tag has yet get new ids each time,
 * and a list would start again for ever.
 */
export function buildCriteria<Kind extends RecordKind>(
  kind: Kind,
  values: FilterValues,
  context: FilterContext,
): SearchCriteria<Kind> {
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

const controlsFor = (kind: RecordKind, host: FilterContext['host']): readonly Control[] =>
  filterForms[kind].filter(({ hosts }) => !hosts || hosts.includes(host))

/** The controls that this person finds in the form as it is filled in now. */
export const shownControls = (kind: RecordKind, values: FilterValues, context: FilterContext): Control[] =>
  controlsFor(kind, context.host).filter(
    control => isThere(kind, control, values, context) && !(control.isListOnly && context.boardPipeline),
  )

function isThere(
  kind: RecordKind,
  { key, isOpen, needs, when }: Control,
  values: FilterValues,
  context: FilterContext,
): boolean {
  const { rights } = context
  const keys: Record<string, Criterion> = criteria[kind]
  const seesField = isOpen || canSee(rights, recordKinds[kind].module, rightOf(keys[key]!))
  return !!seesField && (!needs || !!needs(rights)) && (!when || when(values, context))
}

/** The form in which a list that was opened with criteria, as from a dashboard, shows what it looks for. */
export function valuesOf(kind: RecordKind, search: object = {}, context: FilterContext): FilterValues {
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
  kind: RecordKind,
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
