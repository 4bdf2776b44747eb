/*
 * Checks what value a condition row gets when its field is chosen, and which rows are left when
 * the form is read. The first test runs a table of inputs through withField and conditionsOf
 * together, the second follows one stored condition through a change of field and back.
 */
import type { FilterCondition } from 'model/record/filters'
import { expect, test } from 'vitest'
import type { ConditionField, ValueInput } from './conditionFields'
import { type ConditionRow, conditionsOf, withField } from './typedConditions'

/**
 * The order counts: male comes first, so it is what a select without a prompt is expected to give.
 */
const gender = [
  { value: 'male', label: 'Male' },
  { value: 'female', label: 'Female' },
]
/**
 * The extra properties are spread last, so a test can replace the key as well as add a
 * customFieldType.
 */
const field = (value: ValueInput, more: Partial<ConditionField> = {}): ConditionField => ({
  key: 'field',
  label: 'Field',
  value,
  ...more,
})
const row: ConditionRow = { _id: 'row', condition: 'notIncluded' }

// The last member is the expected value. Undefined means that the row was dropped: an empty list
// of choices gives '', whose length is 0.
test.each<[string, ConditionField, string | string[] | undefined]>([
  ['a select without a prompt has its first entry', field({ as: 'choice', choices: gender }), 'male'],
  [
    'a select with a prompt asks nothing',
    field({ as: 'choice', choices: gender, prompt: { value: '', label: 'Choose' } }),
    undefined,
  ],
  [
    'one of the own fields left on its name asks for nothing chosen',
    field({ as: 'choice', choices: gender, prompt: { value: 'none', label: 'Size' } }, { customFieldType: 'select' }),
    'none',
  ],
  ['a list that has not arrived has nothing', field({ as: 'choice', choices: [] }), undefined],
  ['text is typed first', field({ as: 'text' }), undefined],
  ['tags are chosen first', field({ as: 'tags' }), undefined],
])('a new row that nobody touched: %s', (_, field, value) => {
  expect(conditionsOf([withField(row, 'contact', field)])[0]?.queryValue).toEqual(value)
})

test('a stored condition stays as it is, whatever the editor knows of it', () => {
  const stored: FilterCondition = {
    _id: 'row',
    mainType: 'contact',
    field: 'gone',
    condition: 'included',
    queryValue: ['deleted option'],
    customField: true,
    customFieldType: 'checkbox',
  }
  expect(conditionsOf([stored])).toEqual([stored])
  // Another field drops the value and both custom field marks, but keeps the id and the condition.
  const other = withField(stored, 'contact', field({ as: 'text' }), stored)
  expect(other).toEqual({ _id: 'row', condition: 'included', mainType: 'contact', field: 'field', queryValue: '' })
  // The key matches the stored field again, so the stored value returns although the input offers
  // no choices at all.
  expect(withField(other, 'contact', field({ as: 'ticks', choices: [] }, { key: 'gone' }), stored)).toEqual(stored)
  expect(conditionsOf([withField(stored, 'contact', undefined, stored)])).toEqual([])
})
