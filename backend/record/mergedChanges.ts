import { isSame } from 'live/merge'

type Fields = Readonly<Record<string, unknown>>

/** What a form sends, laid over what others have stored since it was opened: lists of which it tells what was `seen`. */
export const mergedChanges = (stored: Fields, seen: Fields, changes: Fields): Fields =>
  Object.fromEntries(
    Object.entries(changes).map(([name, sent]) => {
      const [now, before] = [stored[name], seen[name]]
      const areLists = Array.isArray(now) && Array.isArray(before) && Array.isArray(sent)
      return [name, areLists ? mergedList(now, before, sent) : sent]
    }),
  )

/** From what was seen to what is sent, only what was added, changed, removed or moved takes effect on what is stored. */
export const mergedList = <Entry>(stored: readonly Entry[], seen: readonly Entry[], sent: readonly Entry[]): Entry[] =>
  isMoved(seen, sent) ? withChanges(sent, seen, stored) : withChanges(stored, seen, sent)

/** What went between `before` and `after` goes from the list too, and what came is put in the same place. */
function withChanges<Entry>(list: readonly Entry[], before: readonly Entry[], after: readonly Entry[]): Entry[] {
  const merged = without(list, without(before, after))
  // Two people may add the same, and a save may come twice.
  const added = without(without(after, before), without(list, before))
  for (const entry of added) merged.splice(after.indexOf(entry), 0, entry)
  return merged
}

/** Whether the entries that both lists have stand in another order. */
const isMoved = <Entry>(before: readonly Entry[], after: readonly Entry[]) =>
  !isSame(without(before, without(before, after)), without(after, without(after, before)))

/** Each of the others takes out one entry that is the same. */
function without<Entry>(list: readonly Entry[], others: readonly Entry[]): Entry[] {
  const left = [...list]
  for (const other of others) {
    const index = left.findIndex(entry => isSame(entry, other))
    if (index >= 0) left.splice(index, 1)
  }
  return left
}
