/**
 * Puts entries into the order of the ids; whoever is not named, such as one that a colleague has just added, stays
 * behind.
 */
export function inOrder<Entry extends { _id: string }>(entries: readonly Entry[], ids: readonly string[]): Entry[] {
  const placeOf = ({ _id }: Entry) => (ids.includes(_id) ? ids.indexOf(_id) : ids.length)
  return entries.toSorted((a, b) => placeOf(a) - placeOf(b))
}
