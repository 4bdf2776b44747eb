type Fields = Record<string, unknown>

function isFields(value: unknown): value is Fields {
  if (typeof value !== 'object' || value === null) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

/**
 * One document out of the parts that several subscriptions sent, leaf by leaf: `profile.language` from one and
 * `profile.isActive` from another both stay. Where two bring the same leaf, the later one holds.
 */
export function mergeLeaves<Part extends object>(parts: Part[]): Part {
  if (parts.length === 1) return parts[0]!
  const merged: Fields = {}
  for (const part of parts) layOver(merged, part)
  return merged as Part
}

function layOver(target: Fields, part: object) {
  for (const [name, value] of Object.entries(part)) {
    const below = target[name]
    target[name] = isFields(value) ? mergeLeaves(isFields(below) ? [below, value] : [{}, value]) : value
  }
}

export function isSame(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (a instanceof Date && b instanceof Date) return a.getTime() === b.getTime()
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((value, index) => isSame(value, b[index]))
  if (!isFields(a) || !isFields(b)) return false
  const names = Object.keys(a)
  return names.length === Object.keys(b).length && names.every(name => name in b && isSame(a[name], b[name]))
}
