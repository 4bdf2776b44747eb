import type { Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { type RecordOf, recordTables, seenRecord } from 'backend/platform/recordTables'
import type { Document } from 'live/selector'
import type { TextOf } from 'live/server/TextIndex'
import { allOf, type Test } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import { fold } from 'model/platform/letters'
import { withNumbersWhole } from 'model/platform/words'
import { nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { orderBy } from './lists'
import { beginsWithTyped, beginsWords, hasTyped, numbersAt, wordsAt } from './texts'

/** As many as a person looks through before typing one more letter. */
export const mostSuggestions = 20

/** What a suggestion shows besides the name, and is found by. */
const shown: Partial<Record<RecordKind, Record<string, TextOf<Document>>>> = {
  contact: { phones: numbersAt('phones.number'), emails: wordsAt('emails.value') },
  company: { phones: numbersAt('phones.number'), emails: wordsAt('emails.value'), voen: wordsAt('voen') },
  product: { barcode: wordsAt('barcode') },
}

/** The records that somebody may mean, by all that their suggestions show him. */
export function suggestions<Name extends RecordKind>(
  me: Me,
  kind: Name,
  typed: string,
  only?: Test<RecordOf[Name]>,
): RecordOf[Name][] {
  const { module, nameField } = recordKinds[kind]
  const others: Record<string, TextOf<Document>> = shown[kind] ?? {}
  const seen = Object.entries(others).filter(([field]) => !isHidden(me.rights, module, field))
  const texts = [wordsAt(nameField), ...seen.map(([, textOf]) => textOf)]
  return me.can(module, 'show') ? likeliest(me, recordTables[kind], nameField, typed, only, texts) : []
}

/** Those that are called so already, or nearly. */
export const namesakes = <Name extends RecordKind>(me: Me, kind: Name, typed: string): RecordOf[Name][] =>
  me.can(recordKinds[kind].module, 'show') ? likeliest(me, recordTables[kind], recordKinds[kind].nameField, typed) : []

/** So many are put in order at once; of more, the best are looked for by themselves. */
const fewFound = 200

/** Those that begin with what is typed, then those with words that begin so, as a surname does, then all others. */
export function likeliest<Doc extends Document>(
  me: Me,
  kind: Kind<Doc>,
  nameField: string,
  typed: string,
  only?: Test<Doc>,
  texts: TextOf<Document>[] = [wordsAt(nameField)],
): Doc[] {
  const fits = hasTyped(texts, typed)
  if (!fits) return []
  const find = (wish: Test<Doc>, count: number) =>
    me.page(kind, { sort: orderBy(nameField, 1), only: allOf([wish, only]) }, 0, count)
  // "014 20 03" is a part of one number before it is parts of several.
  const whole = withNumbersWhole(typed)
  const inOneNumber = (whole !== typed && hasTyped(texts, whole)) || []
  const wishes = [beginsWithTyped(texts, typed), inOneNumber, beginsWords(texts, typed), fits].flat()
  const found = find(fits, fewFound)
  const best = wishes.flatMap(wish =>
    found.length < fewFound ? found.filter(document => wish(document)) : find(wish, mostSuggestions),
  )
  return [...new Set(best)].slice(0, mostSuggestions)
}

/** Whether a visible record has this id and this name. */
export function isNameOf(me: Me, kind: RecordKind, id: string, text: string) {
  const document = seenRecord(me, kind, id)
  return !!document && fold(nameOf(kind, document).trim()) === fold(text.trim())
}
