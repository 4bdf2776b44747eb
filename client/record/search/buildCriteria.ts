import { canSee, type Rights } from 'model/accounts/rights'
import type { SearchCriteria } from 'model/record/criteria'
import { type Criterion, rightsOf } from 'model/record/criterion'
import { recordKinds } from 'model/record/recordKinds'
import { type Control, type FilterContext, type FilterValues, kindOf, type Searched, type SearchForm } from './controls'
import { isNothing } from './isNothing'

export type CriteriaOf<Form extends Searched> = Form extends SearchForm<infer Kind> ? SearchCriteria<Kind> : object

/**
 * What a filter form asks for. Ask at an event, never while drawing: names that no tag has yet get new ids each time,
 * and a list would start again for ever.
 */
export function buildCriteria<Form extends Searched>(
  form: Form,
  values: FilterValues,
  context: FilterContext,
): CriteriaOf<Form> {
  const parts = controlsFor(form, context.host).map(control => {
    if (isThere(form, control, values, context)) return control.ask(values, context)
    return control.absent ?? control.ask({}, context)
  })
  const search = Object.entries(Object.assign({}, ...parts) as FilterValues)
  if (kindOf(form) !== 'task') return Object.fromEntries(search.filter(([, value]) => value !== undefined)) as never
  // The search for tasks names only what is asked.
  const asked = [...search, ['responsibleUser', context.taskUser] as const]
  return Object.fromEntries(asked.filter(([, value]) => !isNothing(value))) as never
}

const controlsFor = (form: Searched, host: FilterContext['host']): readonly Control[] =>
  ('kind' in form ? form.controls : form).filter(({ hosts }) => !hosts || hosts.includes(host))

/** The controls that this person finds in the form as it is filled in now. */
export const shownControls = (form: Searched, values: FilterValues, context: FilterContext): Control[] =>
  controlsFor(form, context.host).filter(
    control => isThere(form, control, values, context) && !(control.isListOnly && context.boardPipeline),
  )

function isThere(
  form: Searched,
  { key, isOpen, needs, when }: Control,
  values: FilterValues,
  context: FilterContext,
): boolean {
  const { rights } = context
  return !!(isOpen || seesField(form, key, rights)) && (!needs || !!needs(rights)) && (!when || when(values, context))
}

function seesField(form: Searched, key: string, rights: Rights) {
  const kind = kindOf(form)
  // Other rows have no rights for single fields.
  if (!kind) return true
  const keys: Record<string, Criterion> = recordKinds[kind].criteria
  return rightsOf(keys[key]!).every(right => canSee(rights, recordKinds[kind].module, right))
}

/** The form in which a list that was opened with criteria, as from a dashboard, shows what it looks for. */
export function valuesOf(form: Searched, search: object = {}, context: FilterContext): FilterValues {
  const asked = search as FilterValues
  const held = controlsFor(form, context.host).flatMap(({ key, start, entries = [], ask }) => {
    if (typeof start !== 'string' || asked[key] === undefined) return []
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
  form: Searched,
  values: FilterValues,
  { key, input }: Control,
  value: unknown,
  context: FilterContext,
): FilterValues {
  // The stage may be one of another pipeline.
  const changed: FilterValues = { ...values, [key]: value, ...(input === 'pipeline' && { lead_line: '' }) }
  const kept: Record<string, unknown> = {}
  for (const control of controlsFor(form, context.host))
    if (control.key in changed && isThere(form, control, kept, context)) kept[control.key] = changed[control.key]
  return kept
}
