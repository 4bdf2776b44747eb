/*
 * Checks that changedOptions sends just the options that changed or went, and that an id stays
 * with its caption whatever row the caption is typed in.
 */
import type { CustomFieldDefinition } from 'model/record/customFields'
import { expect, test } from 'vitest'
import { changedOptions } from './fieldForm'

const option = (_id: string, name = _id) => ({ _id, name })
/**
 * Cups is archived, so it is not missed when rows leave it out, yet its caption still leads back
 * to its id.
 */
const field: CustomFieldDefinition = {
  _id: 'interests',
  type: 'checkbox',
  name: 'Interests',
  checkbox: [option('Tea'), option('Sweets'), option('Machines'), { ...option('Cups'), archive: true }],
}

// In the last case the first row now means Sweets, so Coffee, typed in the old row of Sweets,
// needs a new id.
test.each([
  ['one less', [option('Tea'), option('Sweets')], [], ['Machines']],
  [
    'one that was taken out before, in the row of another',
    [option('Tea', 'Cups'), option('Sweets'), option('Machines')],
    [['Cups', 'Cups']],
    ['Tea'],
  ],
  ['another caption', [option('Tea', 'Coffee'), option('Sweets'), option('Machines')], [['Tea', 'Coffee']], []],
  [
    'moved up over the first one',
    [option('Tea', 'Sweets'), option('Sweets', 'machines')],
    [['Machines', 'machines']],
    ['Tea'],
  ],
  [
    'a new one in a row that was moved',
    [option('Tea', 'Sweets'), option('Sweets', 'Coffee')],
    [[expect.any(String), 'Coffee']],
    ['Tea', 'Machines'],
  ],
])('options of a field, %s: what records say stays true', (_, typed, changed, removed) => {
  const sent = changedOptions(field, typed)
  expect(sent.options.map(({ _id, name }) => [_id, name])).toEqual(changed)
  // Otherwise records that hold Sweets would suddenly read Coffee.
  expect(sent.options.some(({ _id, name }) => _id === 'Sweets' && name === 'Coffee')).toBe(false)
  expect(sent.removed).toEqual(removed)
})
