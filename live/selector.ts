import { isSame } from './merge'

export interface Document {
  _id: string
}

/** The fields that documents have to have, where a missing one is null, or any other test. */
export type Selector<Doc> = { [Field in keyof Doc]?: Doc[Field] | null } | ((document: Doc) => boolean)

export type Sort = Record<string, 1 | -1>

export function matcher<Doc>(selector: Selector<Doc>): (document: Doc) => boolean {
  if (typeof selector === 'function') return selector
  const fields = Object.entries(selector) as [keyof Doc, unknown][]
  return document => fields.every(([name, value]) => isSame(document[name] ?? null, value ?? null))
}

/** What stands at a dotted path; through a list, the values of all its entries. */
export function valueAt(document: unknown, path: string): unknown {
  if (document === null || typeof document !== 'object') return undefined
  const end = path.indexOf('.')
  const name = end < 0 ? path : path.slice(0, end)
  if (Array.isArray(document) && !/^\d+$/.test(name)) return document.flatMap(entry => valueAt(entry, path) ?? [])
  const value = (document as Record<string, unknown>)[name]
  return end < 0 ? value : valueAt(value, path.slice(end + 1))
}

/** The same as a list: none where there is nothing, and a single value as the only one. */
export function valuesAt(document: unknown, path: string): readonly unknown[] {
  const value = valueAt(document, path) ?? []
  return Array.isArray(value) ? value : [value]
}

/** The document with another value at a dotted path; through a list, in all its entries. What has no such path stays. */
export function changedAt<Doc>(document: Doc, path: string, change: (value: unknown) => unknown): Doc {
  const [name, ...rest] = path.split('.') as [string, ...string[]]
  if (Array.isArray(document)) return document.map(entry => changedAt(entry, path, change)) as Doc
  if (typeof document !== 'object' || document === null || !(name in document)) return document
  const value = document[name as keyof Doc]
  return { ...document, [name]: rest.length > 0 ? changedAt(value, rest.join('.'), change) : change(value) }
}

/** A value in a form that compares in one step: nothing, then numbers, dates and switches, then texts. */
export type SortKey = number | string | undefined

export type TextOrder = (text: string) => string

const lowerCase: TextOrder = text => text.toLocaleLowerCase()

export function sortKey(value: unknown, textOrder: TextOrder = lowerCase): SortKey {
  if (typeof value === 'string') return textOrder(value)
  if (typeof value === 'number') return value
  if (value instanceof Date) return value.getTime()
  if (typeof value === 'boolean') return Number(value)
  if (Array.isArray(value)) return value.length > 0 ? sortKey(value[0], textOrder) : undefined
  return undefined
}

export function compareKeys(a: SortKey, b: SortKey): number {
  if (a === b) return 0
  if (a === undefined) return 1
  if (b === undefined) return -1
  if (typeof a !== typeof b) return typeof a === 'number' ? -1 : 1
  return a < b ? -1 : 1
}

/** The same in the direction of a sort. What is missing stands last in both: nobody sorts to see it. */
export const compareSorted = (a: SortKey, b: SortKey, direction: 1 | -1) =>
  a === undefined || b === undefined ? compareKeys(a, b) : compareKeys(a, b) * direction

/** Sorts by each path in turn; equal ones keep a fixed order by id. */
export function sorted<Doc extends Document>(documents: Doc[], sort: Sort, textOrder?: TextOrder): Doc[] {
  const paths = Object.entries(sort)
  const keysOf = (document: Doc) => paths.map(([path]) => sortKey(valueAt(document, path), textOrder))
  return documents
    .map(document => ({ document, keys: keysOf(document) }))
    .sort((a, b) => {
      for (const [index, [, direction]] of paths.entries()) {
        const order = compareSorted(a.keys[index], b.keys[index], direction)
        if (order !== 0) return order
      }
      return compareKeys(a.document._id, b.document._id)
    })
    .map(({ document }) => document)
}
