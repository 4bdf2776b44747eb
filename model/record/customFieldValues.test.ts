/*
 * Follows a company's own fields from form to record and card: forms become grouped values, an
 * edit is merged over the stored values, and the result is read back as lines of text. The tests
 * share one set of definitions, one form and the values expected from it. Since several of them
 * build on these, a change to the shared data shifts expectations in more than one test.
 */
import { expect, test } from 'vitest'
import type { CustomFieldDefinition } from './customFields'
import {
  customFieldForm,
  customFieldLines,
  mergeCustomFields,
  newCustomFieldForm,
  valuesForAdd,
  valuesForEdit,
} from './customFieldValues'

/**
 * Only `b` carries the mark for being chosen at the start, which the test of new records relies
 * on.
 */
const options = [
  { _id: 'a', name: 'A' },
  { _id: 'b', name: 'B', type: true },
  { _id: 'c', name: 'C' },
]
const fields: CustomFieldDefinition[] = [
  { _id: 'size', type: 'input', name: 'Size', content: 'number' },
  { _id: 'wishes', type: 'textarea', name: 'Wishes', rowCount: 3 },
  { _id: 'likes', type: 'checkbox', name: 'Likes', checkbox: options },
  { _id: 'time', type: 'radiobox', name: 'Time', checkbox: options },
  { _id: 'speaks', type: 'select', name: 'Speaks', selects: options },
  { _id: 'reads', type: 'select', name: 'Reads', multi: true, selects: options },
]

const filled = {
  input: [{ _id: 'size', type: 'input', content: 'number', value: '42' }],
  textarea: [{ _id: 'wishes', type: 'textarea', rows: '3', value: ' more ' }],
  checkbox: [{ _id: 'likes', type: 'checkbox', ids: ['a', 'c'] }],
  radio: [{ _id: 'time', type: 'radiobox', radioId: 'b' }],
  select: [{ _id: 'speaks', type: 'select', multi: false, selected: 'c' }],
  selectMulti: [{ _id: 'reads', type: 'select', multi: true, selected: ['a', 'b'] }],
} as const
/**
 * The ids stand in reverse on purpose: `['c', 'a']` has to come out as `['a', 'c']`, since values
 * follow the order of the options.
 */
const form = { size: ['42'], wishes: [' more '], likes: ['c', 'a'], time: ['b'], speaks: ['c'], reads: ['b', 'a'] }

test('a filled form gives the same values for a new record and for an edit, options in their own order', () => {
  expect(valuesForAdd(fields, form)).toEqual(filled)
  expect(valuesForEdit(fields, form)).toEqual(filled)
  expect(valuesForEdit(fields, customFieldForm(valuesForAdd(fields, form)))).toEqual(filled)
})

test('an empty form adds nothing, but an edit empties what was there', () => {
  expect(valuesForAdd(fields, { size: [''], likes: [] })).toEqual({})
  // No `radio` group here: a radiobox without a choice is skipped even in an edit, while the other
  // types get an empty entry.
  expect(valuesForEdit(fields, { size: [''] })).toEqual({
    input: [{ _id: 'size', type: 'input', content: 'number', value: '' }],
    textarea: [{ _id: 'wishes', type: 'textarea', rows: '3', value: '' }],
    checkbox: [{ _id: 'likes', type: 'checkbox', ids: [] }],
    select: [{ _id: 'speaks', type: 'select', multi: false, selected: null }],
    selectMulti: [{ _id: 'reads', type: 'select', multi: true, selected: [] }],
  })
})

test('a new record starts with the options marked as chosen', () =>
  expect(newCustomFieldForm(fields)).toMatchObject({ size: [], likes: ['b'], time: ['b'], speaks: ['b'] }))

test('an edit keeps the fields that it does not carry', () => {
  const input = (_id: string, value: string) => ({ _id, type: 'input' as const, content: 'text', value })
  const stored = { input: [input('a', 'old'), input('b', 'hidden')], checkbox: [...filled.checkbox].map(copy) }
  // Only `a` was edited, so `b` is kept behind it, and the checkbox group, absent from the edit,
  // stays whole.
  expect(mergeCustomFields(stored, { input: [input('a', 'new')] })).toEqual({
    input: [input('a', 'new'), input('b', 'hidden')],
    checkbox: filled.checkbox,
  })
})

test('a select that takes one choice now gives up the several that it took before', () => {
  const stored = {
    selectMulti: [{ _id: 'reads', type: 'select' as const, multi: true as const, selected: ['a', 'b'] }],
  }
  const edited = { select: [{ _id: 'reads', type: 'select' as const, multi: false as const, selected: 'c' }] }
  // The old entry is dropped by its field id, whatever its group, so `selectMulti` remains as an
  // empty list.
  expect(mergeCustomFields(stored, edited)).toEqual({ ...edited, selectMulti: [] })
})
/**
 * `filled` is readonly through `as const`; the spread gives the mutable `ids` that the values'
 * type wants.
 */
const copy = ({ ids, ...entry }: (typeof filled.checkbox)[number]) => ({ ...entry, ids: [...ids] })

test('cards show filled fields that still exist, with the names of their options', () => {
  // `gone` matches no option and is dropped here already, before the lines are made.
  const values = valuesForEdit(fields, { ...form, wishes: [], likes: ['c', 'gone', 'a'], speaks: [] })
  const lines = customFieldLines(
    fields.filter(({ _id }) => _id !== 'time'),
    values,
  )
  expect(lines.map(({ field, text }) => `${field.name}: ${text}`)).toEqual(['Size: 42', 'Reads: A, B', 'Likes: A, C'])
})

test('an edited field keeps its place on the card', () => {
  const two: CustomFieldDefinition[] = ['city', 'size'].map(_id => ({ _id, type: 'input', name: _id }))
  const stored = valuesForAdd(two, { city: ['Quba'], size: ['42'] })
  // The merge puts the edited `size` before `city`; the lines still come out right because they
  // follow the definitions.
  const edited = mergeCustomFields(stored, valuesForEdit(two.slice(1), { size: ['43'] }))
  expect(customFieldLines(two, edited).map(({ text }) => text)).toEqual(['Quba', '43'])
})
