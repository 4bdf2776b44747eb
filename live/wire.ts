/**
 * JSON that keeps what documents hold: dates, undefined, NaN and the infinities. Each stands as an object with one
 * `$…` key; a document's own `$` keys get a second `$`, so neither is taken for the other.
 */
export function encode(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key: string, plain: unknown) {
    const original = this[key]
    if (original instanceof Date) return { $date: original.getTime() }
    if (original === undefined) return { $undefined: 1 }
    if (typeof original === 'number' && !Number.isFinite(original)) return { $number: String(original) }
    return isObject(plain) ? escapeNames(plain) : plain
  })
}

/** What stays in memory may share one empty list: a record has many, and a company has many records. */
export function decode(text: string, emptyList?: readonly unknown[]): unknown {
  return revive(JSON.parse(text), emptyList)
}

/** How many values such a text has, roughly. Counting them costs next to nothing, reading them may take long. */
export function countValues(text: Uint8Array): number {
  let count = 0
  let isQuoted = false
  for (let index = 0; index < text.length; index++) {
    const sign = text[index]
    if (sign === signs.quote) isQuoted = !isQuoted
    else if (isQuoted) index += sign === signs.backslash ? 1 : 0
    else if (sign === signs.comma || sign === signs.bracket || sign === signs.brace) count++
  }
  return count
}

const signs = { quote: 0x22, comma: 0x2c, bracket: 0x5b, backslash: 0x5c, brace: 0x7b }

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function escapeNames(fields: Record<string, unknown>) {
  const names = Object.keys(fields)
  if (!names.some(name => name.startsWith('$'))) return fields
  return Object.fromEntries(names.map(name => [name.startsWith('$') ? `$${name}` : name, fields[name]]))
}

function revive(value: unknown, emptyList?: readonly unknown[]): unknown {
  if (Array.isArray(value)) {
    if (emptyList && value.length === 0) return emptyList
    for (let index = 0; index < value.length; index++) value[index] = revive(value[index], emptyList)
    return value
  }
  if (!isObject(value)) return value
  // All records pass here at the start, and most fields are texts. A list of the names would cost more than all else.
  for (const name in value) if (name[0] === '$' || name === '__proto__') return reviveMarked(value, emptyList)
  for (const name in value) if (typeof value[name] === 'object') value[name] = revive(value[name], emptyList)
  return value
}

function reviveMarked(value: Record<string, unknown>, emptyList?: readonly unknown[]) {
  const names = Object.keys(value)
  if (names.length === 1) {
    if (names[0] === '$date') return new Date(value.$date === null ? Number.NaN : Number(value.$date))
    if (names[0] === '$undefined') return undefined
    if (names[0] === '$number') return Number(value.$number)
  }
  return Object.fromEntries(
    names.map(name => [name.startsWith('$$') ? name.slice(1) : name, revive(value[name], emptyList)]),
  )
}
