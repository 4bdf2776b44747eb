import { getHeapStatistics } from 'node:v8'

/** So many bytes may go to each of the things that are kept only to be quick. */
export const mostKept = getHeapStatistics().heap_size_limit / 10

interface Entry<Value> {
  value: Value
  size: number
  forget(): void
}

/** Where several share one, they have so many bytes together: what was asked for longest ago makes place. */
export class Allowance {
  /** From the one that was asked for longest ago to the latest. */
  readonly #entries = new Set<Entry<unknown>>()
  #size = 0

  constructor(private readonly most = mostKept) {}

  add(entry: Entry<unknown>) {
    this.#entries.add(entry)
    this.#size += entry.size
    for (const oldest of this.#entries) {
      if (this.#size <= this.most || oldest === entry) break
      oldest.forget()
    }
  }

  remove(entry: Entry<unknown>) {
    if (this.#entries.delete(entry)) this.#size -= entry.size
  }

  /** Forgets everything, and gives about how many bytes it took. */
  empty(): number {
    const size = this.#size
    for (const entry of this.#entries) entry.forget()
    return size
  }
}

/** What could be made again, by name, for whoever asks next. */
export class Recent<Value> {
  readonly #entries = new Map<string, Entry<Value>>()

  constructor(private readonly allowance = new Allowance()) {}

  get size() {
    return this.#entries.size
  }

  get(name: string): Value | undefined {
    const entry = this.#entries.get(name)
    if (!entry) return undefined
    this.allowance.remove(entry)
    this.allowance.add(entry)
    return entry.value
  }

  set(name: string, value: Value) {
    this.delete(name)
    const entry = { value, size: sizeOf(name) + sizeOf(value), forget: () => this.delete(name) }
    this.#entries.set(name, entry)
    this.allowance.add(entry)
  }

  delete(name: string) {
    const entry = this.#entries.get(name)
    if (entry) this.allowance.remove(entry)
    this.#entries.delete(name)
  }

  *[Symbol.iterator](): Generator<[name: string, Value]> {
    for (const [name, { value }] of this.#entries) yield [name, value]
  }
}

/** So many entries of a list tell how large all of them are. */
const mostWeighed = 50

/** About how many bytes a value takes. */
export function sizeOf(value: unknown): number {
  if (typeof value === 'string') return 20 + value.length
  if (typeof value !== 'object' || value === null) return 8
  if (ArrayBuffer.isView(value)) return 100 + value.byteLength
  const parts = value instanceof Map || value instanceof Set ? value : Object.values(value)
  let size = 0
  let weighed = 0
  for (const part of parts) {
    size += 8 + sizeOf(part)
    if (++weighed === mostWeighed) break
  }
  const all = Array.isArray(parts) ? parts.length : parts.size
  return 50 + (weighed && (size / weighed) * all)
}
