import type { CustomFieldDefinition, CustomFieldValues } from './customFields'

/** The company's own fields as a form holds them, by their ids: the typed text alone, or the ids of the chosen options. */
export type CustomFieldForm = Record<string, string[]>

type Group = keyof CustomFieldValues
type EntryOf<Name extends Group> = NonNullable<CustomFieldValues[Name]>[number]

/** In which list of a record's `customFields` the value of a field stands. */
const groupOf = ({ type, multi }: CustomFieldDefinition): Group =>
  type === 'radiobox' ? 'radio' : type === 'select' && multi ? 'selectMulti' : type

/** All that records may hold, also what was taken out. */
export const optionsOf = ({ checkbox, selects }: CustomFieldDefinition) => checkbox ?? selects ?? []

/** What can be chosen, beside what is chosen already. */
export const offeredOptions = (field: CustomFieldDefinition, held: readonly string[] = []) =>
  optionsOf(field).filter(({ _id, archive }) => !archive || held.includes(_id))

/** What a record holds in each of its fields, whatever their inputs. */
export function customFieldForm(values: CustomFieldValues = {}): CustomFieldForm {
  const { input = [], textarea = [], checkbox = [], radio = [], select = [], selectMulti = [] } = values
  return Object.fromEntries([
    ...[...input, ...textarea].map(({ _id, value }) => [_id, value ? [value] : []]),
    ...checkbox.map(({ _id, ids }) => [_id, ids]),
    ...radio.map(({ _id, radioId }) => [_id, [radioId]]),
    ...select.map(({ _id, selected }) => [_id, selected && selected !== 'none' ? [selected] : []]),
    ...selectMulti.map(({ _id, selected }) => [_id, selected]),
  ])
}

/** What a form for a new record starts with: the options that the company marked as chosen. */
export const newCustomFieldForm = (definitions: readonly CustomFieldDefinition[]): CustomFieldForm =>
  Object.fromEntries(
    definitions.map(field => [field._id, offeredOptions(field).flatMap(({ _id, type }) => (type ? [_id] : []))]),
  )

/** What a new record or a search gets: fields without a value are left out. */
export const valuesForAdd = (definitions: readonly CustomFieldDefinition[], form: CustomFieldForm) =>
  valuesOf(
    definitions.filter(({ _id }) => form[_id]?.some(Boolean)),
    form,
  )

/** What an edit gets: fields without a value say so, else what was emptied would come back. A radio choice always has one. */
export const valuesForEdit = (definitions: readonly CustomFieldDefinition[], form: CustomFieldForm) =>
  valuesOf(
    definitions.filter(({ _id, type }) => type !== 'radiobox' || form[_id]?.length),
    form,
  )

function valuesOf(definitions: readonly CustomFieldDefinition[], form: CustomFieldForm): CustomFieldValues {
  const values: Record<string, object[]> = {}
  for (const field of definitions) {
    const group = groupOf(field)
    values[group] = [...(values[group] ?? []), ...entriesOf(field, form[field._id] ?? [])]
  }
  return values as CustomFieldValues
}

function entriesOf(field: CustomFieldDefinition, held: string[]): EntryOf<Group>[] {
  const { _id, type, content = 'text', rowCount = 2, multi } = field
  const chosen = optionsOf(field).flatMap(option => (held.includes(option._id) ? [option._id] : []))
  switch (type) {
    case 'input':
      return [{ _id, type, content, value: held[0] ?? '' }]
    case 'textarea':
      return [{ _id, type, rows: String(rowCount), value: held[0] ?? '' }]
    case 'checkbox':
      return [{ _id, type, ids: chosen }]
    // A search may look for several.
    case 'radiobox':
      return chosen.map(radioId => ({ _id, type, radioId }))
    case 'select':
      return multi
        ? [{ _id, type, multi: true, selected: chosen }]
        : [{ _id, type, multi: false, selected: chosen[0] ?? null }]
  }
}

/** An edit of the fields that a person sees, completed with those that he does not. */
export function mergeCustomFields(stored: CustomFieldValues, edited: CustomFieldValues): CustomFieldValues {
  const groups = [...new Set([...Object.keys(edited), ...Object.keys(stored)])] as Group[]
  // A select that takes one choice now may have taken several before, and then stands in another group.
  const changed = new Set(Object.values(edited).flatMap(entries => (entries ?? []).map(({ _id }) => _id)))
  const merged = groups.map(group => {
    const kept = (stored[group] ?? []).filter(({ _id }) => !changed.has(_id))
    return [group, [...(edited[group] ?? []), ...kept]]
  })
  return Object.fromEntries(merged)
}

const shownOrder: Group[] = ['input', 'select', 'selectMulti', 'checkbox', 'radio', 'textarea']

/** The filled fields of a record with their values as text, in the order in which cards show them. */
export function customFieldLines(definitions: readonly CustomFieldDefinition[], values: CustomFieldValues = {}) {
  const form = customFieldForm(values)
  return shownOrder.flatMap(group => {
    const filled = new Set((values[group] ?? []).map(({ _id }) => _id))
    // Whoever edits one field does not move it.
    return definitions.flatMap(field => {
      const held = form[field._id] ?? []
      if (!filled.has(field._id) || held.length === 0) return []
      const isText = field.type === 'input' || field.type === 'textarea'
      const chosen = optionsOf(field).filter(option => held.includes(option._id))
      return [{ field, text: isText ? held.join() : chosen.map(({ name }) => name).join(', ') }]
    })
  })
}
