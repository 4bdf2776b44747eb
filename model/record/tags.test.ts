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

test('a record keeps known tags by their id, gets new ones, and loses none that was not shown', () => {
  const { tagIds, newTags } = chosenTags(['Yeni', 'vip', 'yeni '], tags, ['regions', 'notOnThisDevice'])
  expect(newTags).toEqual([{ _id: expect.any(String), name: 'Yeni' }])
  expect(tagIds).toEqual(['notOnThisDevice', 'vip', newTags[0]?._id])
})
