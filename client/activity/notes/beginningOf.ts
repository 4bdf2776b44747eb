const mostLetters = 600
const mostLines = 8

/** What one reads of a long text at a glance; nothing for one that is short enough as it is. */
export function beginningOf(text: string): string | undefined {
  const lines = text.split('\n', mostLines + 1)
  // To hide a few words only would be a nuisance.
  if (text.length <= mostLetters * 1.2 && lines.length <= mostLines) return undefined
  const beginning = lines.slice(0, mostLines).join('\n')
  if (beginning.length <= mostLetters) return beginning
  // Between two words where one ends nearby, and never inside a sign that takes two places.
  return beginning.slice(0, mostLetters).replace(/\s+\S{0,40}$|[\uD800-\uDBFF]$/, '')
}
