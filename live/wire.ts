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

export function decode(text: string): unknown {
  return revive(JSON.parse(text))
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function escapeNames(fields: Record<string, unknown>) {
  const names = Object.keys(fields)
  if (!names.some(name => name.startsWith('$'))) return fields
  return Object.fromEntries(names.map(name => [name.startsWith('$') ? `$${name}` : name, fields[name]]))
}

function revive(value: unknown): unknown {
  if (Array.isArray(value)) {
    for (let place = 0; place < value.length; place++) value[place] = revive(value[place])
    return value
  }
  if (!isObject(value)) return value
  const names = Object.keys(value)
  if (names.length === 1) {
    if (names[0] === '$date') return new Date(value.$date === null ? Number.NaN : Number(value.$date))
    if (names[0] === '$undefined') return undefined
    if (names[0] === '$number') return Number(value.$number)
  }
  if (names.some(name => name.startsWith('$') || name === '__proto__'))
    return Object.fromEntries(names.map(name => [name.startsWith('$$') ? name.slice(1) : name, revive(value[name])]))
  for (const name of names) value[name] = revive(value[name])
  return value
}
