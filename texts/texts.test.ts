/*
 * Holds the texts of `en`, `az` and `ru` against each other and against the code that asks for
 * them. The glob loads the JSON files with this module, and the file names drawn from it decide
 * which namespaces are tested. `flat` turns nested tables into dotted keys, so that a fault can
 * name its language and key.
 */
import { type JournalEntry, journalText } from 'model/activity/journal'
import { kindNames, typeOf } from 'model/record/recordKinds'
import { expect, test } from 'vitest'
import { english } from './english'
import { firstEnglish } from './firstEnglish'

interface Texts {
  [key: string]: string | Texts
}

const files = import.meta.glob<Texts>('./*/*.json', { eager: true, import: 'default' })
/**
 * `./en/lead.json` and `./az/lead.json` give one name, `lead.json`. A file that only one language
 * has is tested too.
 */
const names = [...new Set(Object.keys(files).map(path => path.replace(/.*\//, '')))]

test.each(names)('%s says the same in every language', name => {
  // A language without the file gets an empty table, so its keys are told as missing and nothing
  // throws.
  const tables = ['en', 'az', 'ru'].map(language => ({ language, texts: flat(files[`./${language}/${name}`] ?? {}) }))
  const english = tables[0]?.texts
  const keys = [...new Set(tables.flatMap(({ texts }) => [...texts.keys()]))].filter(key => !isGendered(key))
  const counted = keys.filter(key => key.endsWith('_one')).map(key => key.replace(/_one$/, ''))
  // With `day_one` and `day_other`, `day` is counted and both forms leave this list. A bare `day`
  // beside them stays, and so does `x_other` where no `x_one` exists.
  const plain = keys.filter(
    key => !counted.includes(key.replace(/_(one|few|many|other)$/, '')) || counted.includes(key),
  )

  const faults = tables.flatMap(({ language, texts }) => {
    const { pluralCategories } = new Intl.PluralRules(language).resolvedOptions()
    // A counted `day` needs `day_one` and `day_other` in English, but also `day_few` and
    // `day_many` in Russian.
    const needed = [...plain, ...counted.flatMap(key => pluralCategories.map(form => `${key}_${form}`))]
    return needed.flatMap(key => {
      const text = texts.get(key)
      if (text === undefined) return `${language}: ${key} is missing`
      // English has no `_few` or `_many`, so those forms are measured against its `_other`.
      const model = english?.get(key) ?? english?.get(key.replace(/_(few|many)$/, '_other')) ?? ''
      // Single words are names, or the same everywhere.
      if (language !== 'en' && text === model && /\p{L} \p{L}/u.test(text))
        return `${language}: ${key} is still English`
      // Places are compared sorted: their order in the sentence is free, their number is not.
      return places(text) === places(model) ? [] : `${language}: ${key} has other places than in English`
    })
  })
  expect(faults).toEqual([])
})

test('texts stand in the order of their keys, so that two who add some rarely meet', () => {
  // Only the outermost keys are compared, by character code: capitals come before small letters.
  const unsorted = Object.entries(files).filter(
    ([, texts]) => Object.keys(texts).join() !== Object.keys(texts).sort().join(),
  )
  expect(unsorted.map(([path]) => path)).toEqual([])
})

test('every English file is part of the table', () => {
  // `root` and `start` are spread into the tables, so their own names are no keys there.
  const namespaces = names.map(name => name.replace('.json', '')).filter(name => name !== 'root' && name !== 'start')
  expect(Object.keys({ ...english, ...firstEnglish })).toEqual(expect.arrayContaining(namespaces))
})

test.each(kindNames)('the journal can tell that a %s was added, changed or deleted', kind => {
  const texts = flat(english as unknown as Texts)
  const keys = ['add', 'edit', 'del'].map(action => journalText({ object_type: typeOf(kind), action } as JournalEntry))
  expect(keys.filter(key => !texts.has(key))).toEqual([])
})

/** Only some languages have a text for men and one for women. */
const isGendered = (key: string) => /_(male|female)(_|$)/.test(key)

/** Nested keys as the client asks for them, joined by dots. */
function flat(texts: Texts, path = ''): Map<string, string> {
  // `{ a: { b: 'x' } }` gives `a.b` with `x`: `path` already ends in a dot when it is handed down.
  return new Map(
    Object.entries(texts).flatMap(([key, text]) =>
      typeof text === 'string' ? [[path + key, text] as const] : [...flat(text, `${path}${key}.`)],
    ),
  )
}

/** What the client fills in: `__name__` and `%s`. */
const places = (text: string) => (text.match(/__\w+?__|%s/g) ?? []).sort().join()
