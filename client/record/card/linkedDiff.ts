/**
 * What became of a list of linked records. `shown` are those that stood in the form when it opened: whoever was hidden
 * from the person, or linked since, is neither removed nor added.
 */
export function linkedDiff(shown: readonly string[], picked: readonly string[]) {
  const chosen = [...new Set(picked)]
  return {
    chosen,
    removed: shown.filter(id => !chosen.includes(id)),
    added: chosen.filter(id => !shown.includes(id)),
  }
}
