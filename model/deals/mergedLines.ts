import { lineKey } from 'model/products/offerable'
import type { OfferItem } from './offers'

interface MergedLine {
  line: OfferItem
  /** Only where two people have touched the same line: what a colleague has made of it; null, when he has taken it out. */
  theirs?: OfferItem | null
}

/** The lines that somebody sends, and of those that he has left as he has `seen` them what colleagues have made since. */
export function mergedLines(
  stored: readonly OfferItem[],
  seen: readonly OfferItem[],
  sent: readonly OfferItem[],
): MergedLine[] {
  const [now, before, own] = [stored, seen, sent].map(lines => new Map(lines.map(line => [lineKey(line), line]))) as [
    Lines,
    Lines,
    Lines,
  ]
  const isStored = (key: string) => saysSame(now.get(key), before.get(key))
  const isLeft = (key: string) => saysSame(own.get(key), before.get(key))

  const kept = sent.flatMap((line): MergedLine[] => {
    const key = lineKey(line)
    const theirs = now.get(key)
    if (isStored(key) || saysSame(theirs, line)) return [{ line }]
    if (isLeft(key)) return theirs ? [{ line: theirs }] : []
    return [{ line, theirs: theirs ?? null }]
  })
  // What he has taken out stays out, unless somebody has worked on it.
  const others = stored.flatMap((line): MergedLine[] => {
    const key = lineKey(line)
    if (own.has(key) || isStored(key)) return []
    return [before.has(key) ? { line, theirs: line } : { line }]
  })
  return [...kept, ...others]
}

type Lines = Map<string, OfferItem>

const saysSame = (a?: OfferItem, b?: OfferItem) => a === b || (!!a && !!b && meaningOf(a) === meaningOf(b))

/** Forms fill in what a stored line leaves open. */
const meaningOf = ({ count = 1, price = 0, total = 0, percent = 0, tax_type, currency, store, branch }: OfferItem) =>
  JSON.stringify([count, price, total, percent, ...[tax_type, currency, store, branch].map(id => id || '')])
