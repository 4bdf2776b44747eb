import type { Me } from 'backend/platform/me'
import { type RecordOf, recordTables, seenRecord } from 'backend/platform/recordTables'
import { type Document, valueAt } from 'live/selector'
import { fold } from 'model/platform/letters'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { orderBy } from './lists'

/** As many as a person looks through before typing one more letter. */
export const mostSuggestions = 20

interface Narrowing<Doc> {
  only?(document: Doc): boolean
  /** What else the record is found by, from its beginning. */
  codes?(document: Doc): string[]
}

/** Names that begin with the text, then those with such a word, as a surname is, then those that hold it anywhere. */
export function suggestions<Name extends RecordKind>(
  me: Me,
  kind: Name,
  typed: string,
  { only = () => true, codes = () => [] }: Narrowing<RecordOf[Name]> = {},
): RecordOf[Name][] {
  const { module, nameField } = recordKinds[kind]
  const wanted = fold(typed.trim())
  if (!wanted || !me.can(module, 'show')) return []
  const likeliness = (document: RecordOf[Name]) => {
    const name = foldedName(document, nameField)
    if (name.startsWith(wanted) || codes(document).some(code => fold(code).startsWith(wanted))) return 3
    if (!name.includes(wanted)) return 0
    return name.includes(` ${wanted}`) ? 2 : 1
  }
  const found: RecordOf[Name][] = []
  for (const wish of [3, 2, 1]) {
    const query = {
      sort: orderBy(nameField, 1),
      only: (each: RecordOf[Name]) => likeliness(each) === wish && only(each),
    } as const
    if (found.length < mostSuggestions)
      found.push(...me.page(recordTables[kind], query, 0, mostSuggestions - found.length))
  }
  return found
}

/** Whether a visible record has this id and this name. */
export function isNameOf(me: Me, kind: RecordKind, id: string, text: string) {
  const document = seenRecord(me, kind, id)
  return !!document && foldedName(document, recordKinds[kind].nameField) === fold(text.trim())
}

/** Every letter that somebody types is compared with all names, so they are folded once. */
const foldedNames = new WeakMap<Document, string>()

function foldedName(document: Document, field: string): string {
  const known = foldedNames.get(document)
  if (known !== undefined) return known
  const name = fold(String(valueAt(document, field) ?? '').trim())
  foldedNames.set(document, name)
  return name
}
