import { type Document, valuesAt } from 'live/selector'
import type { TextOf } from 'live/server/TextIndex'
import { hasParts, type Test } from 'live/server/tests'
import { dialledNumbers } from 'model/platform/phones'
import { readingsOf, searchable } from 'model/platform/words'
import { variantOf } from 'model/products/offerable'

// What records are searched by

type Texts = TextOf<Document>

/** Each entry stands in a line of its own, and a blank before each word: so beginnings are found as any part is. */
const lines = (entries: readonly unknown[], form: (entry: string) => string | string[]) =>
  entries.flatMap(entry => form(String(entry))).reduce((text, line) => `${text}\n ${line}`, '')

const known = new Map<string, Texts>()
/** Fields of the company's own come and go. */
const mostKnown = 1_000

/** Hundreds of open lists compare the same changes in turn. */
const mostRecent = 1_000

function keepingRecent(textsOf: Texts): Texts {
  const recent = new Map<Document, string>()
  return document => {
    const text = recent.get(document) ?? textsOf(document)
    if (recent.size === mostRecent) recent.clear()
    recent.set(document, text)
    return text
  }
}

/** Always the same function for the same texts, since tables keep an index for each. */
function remembered(name: string, textsOf: Texts): Texts {
  const found = known.get(name) ?? keepingRecent(textsOf)
  known.set(name, found)
  if (known.size > mostKnown) known.delete(known.keys().next().value!)
  return found
}

function entriesAt(document: Document, field: string): readonly unknown[] {
  const own = valuesAt(document, field)
  if (!('variants' in document)) return own
  const ofVariants = valuesAt(document, `variants.${field}`)
  const inFull = field === 'name' ? ofVariants.map(name => variantOf(String(own[0]), String(name))) : []
  return [...own, ...ofVariants, ...inFull]
}

/** The texts at a path; of a product, those of its variants too. */
export const wordsAt = (field: string): Texts =>
  remembered(`words ${field}`, document => lines(entriesAt(document, field), searchable))

export const numbersAt = (field: string): Texts =>
  remembered(`numbers ${field}`, document => lines(entriesAt(document, field), dialledNumbers))

/** What one of the company's own fields holds. */
export const ownWords = (field: string, valuesOf: (document: Document, field: string) => string[]): Texts =>
  remembered(`own ${field}`, document => lines(valuesOf(document, field), searchable))

/** What is chosen in one of them, each id in a line of its own. */
export const ownIds = (field: string, idsOf: (document: Document, field: string) => string[]): Texts =>
  remembered(`ids ${field}`, document => `\n${idsOf(document, field).join('\n')}\n`)

export const hasIds = (texts: Texts, ids: readonly string[]): Test<Document> =>
  hasParts([texts], [ids.map(id => `\n${id}\n`)])

// How they are searched

/** Records that have each typed word in any of these texts, in any order; no test where nothing is asked. */
export function hasTyped(texts: readonly Texts[], typed: string): Test<Document> | undefined {
  const readings = readingsOf(typed)
  return readings.length > 0 ? hasParts(texts, readings) : undefined
}

/** Those in which an entry begins with all that is typed. */
export const beginsWithTyped = (texts: readonly Texts[], typed: string): Test<Document> =>
  hasParts(
    texts,
    readingsOf(typed).map(words => [`\n ${words.join(' ')}`]),
  )

/** Those in which each typed word begins one. */
export const beginsWords = (texts: readonly Texts[], typed: string): Test<Document> =>
  hasParts(
    texts,
    readingsOf(typed).map(words => words.map(word => ` ${word}`)),
  )
