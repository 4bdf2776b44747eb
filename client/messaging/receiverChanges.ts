/** What somebody has made of the receivers that the records bring. */
export interface ReceiverChanges {
  typed: readonly string[]
  removed: readonly string[]
}

/** Tells whether two spellings mean one receiver. */
type KeyOf = (receiver: string) => string

export const noChanges: ReceiverChanges = { typed: [], removed: [] }

/** Those of the records as they are now, but for the removed ones, and then those that were typed. */
export function receiversOf(known: readonly string[], { typed, removed }: ReceiverChanges, keyOf: KeyOf): string[] {
  const left = new Set(removed.map(keyOf))
  const byKey = new Map<string, string>()
  for (const receiver of [...known.filter(one => !left.has(keyOf(one))), ...typed])
    if (!byKey.has(keyOf(receiver))) byKey.set(keyOf(receiver), receiver)
  return [...byKey.values()]
}

/** What has to be remembered when the field holds these from now on. */
export function changesTo(chosen: readonly string[], known: readonly string[], keyOf: KeyOf): ReceiverChanges {
  const [chosenKeys, knownKeys] = [chosen, known].map(receivers => new Set(receivers.map(keyOf)))
  return {
    typed: chosen.filter(receiver => !knownKeys!.has(keyOf(receiver))),
    removed: known.filter(receiver => !chosenKeys!.has(keyOf(receiver))),
  }
}

/** A name that stands before its address. */
const quoted = /"[^"]*"\s*(?=<)/g

/** Those in a text as mail programs and sheets give it. Numbers may have blanks. */
export const receiversIn = (text: string): string[] =>
  text
    .replace(quoted, '')
    .split(/[,;\t\n]/)
    .flatMap(part => part.match(/[^\s<>]+@[^\s<>]+/g) ?? (part.trim() || []))
