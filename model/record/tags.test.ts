/*
 * Checks how typed tag names are tidied and then turned into what a form sends.
 */
import { expect, test } from 'vitest'
import { chosenTags, tidyTagNames } from './tags'

const tags = [
  { _id: 'vip', name: 'VIP' },
  { _id: 'regions', name: 'İllik tədbir' },
]

test.each([
  [[' vip ', 'VIP', 'Vip'], ['VIP']],
  [
    ['ILLIK TƏDBİR', 'Yeni', 'yeni'],
    ['İllik tədbir', 'Yeni'],
  ],
  [['', '  '], []],
])('%j are the tags %j', (typed, tidied) => expect(tidyTagNames(typed, tags)).toEqual(tidied))

// "regions" is a known tag left out of the names, so it goes; "notOnThisDevice" matches none, so
// it stays.
test('a record keeps known tags by their id, gets new ones by name, and loses none that was not shown', () =>
  expect(chosenTags(['Yeni', 'vip', 'yeni '], tags, ['regions', 'notOnThisDevice'])).toEqual([
    'notOnThisDevice',
    'vip',
    '#Yeni',
  ]))
