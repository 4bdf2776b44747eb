import { changedAt, type Document, valueAt, valuesAt } from 'live/selector'
import { Session } from 'live/server/LiveServer'
import type { ModuleName } from 'model/accounts/rights'
import { publications } from 'model/api'
import type { Method, Publication } from 'model/platform/contract'
import { newId } from 'model/platform/ids'
import type { Criterion } from 'model/record/criterion'
import { FieldsForFiltersTemplate } from 'model/record/filterFields'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { searchValues } from 'model/record/searchValues'
import { vi } from 'vitest'
import type { z } from 'zod'
import { foundDemoCompany } from './demo/company'
import { demoTenant } from './demo/people'
import { Backend } from './platform/backend'
import { allKinds, type Kind, UserGroups } from './platform/kinds'
import { linksOf } from './platform/links'
import { Me } from './platform/me'
import type { Settings } from './platform/settings'
import type { Person } from './platform/visitor'
import { refuse } from './refuse'
import { rules } from './rules'

/** Where records say what they are called. */
export const nameFields = [
  ...new Set([...Object.values(recordKinds).map(({ nameField }) => nameField), 'companyName', 'name', 'title']),
]

/** Waits until nothing in it fails. A machine with much else to do has time enough for it. */
export const eventually = <T>(check: () => T | Promise<T>) => vi.waitFor(check, 250_000)

/** For tests: the demo company in memory, and its people as they come through the socket, each by his user name. */
export async function openDemo(settings: Partial<Settings> = {}) {
  const usual = { port: 0, host: '127.0.0.1', clientDir: '', demoPassword: 'unused', mailFrom: '' }
  const backend = new Backend({ ...usual, ...settings }, rules)
  await foundDemoCompany(backend)
  const { host } = backend.live
  // Tests share what is counted against an address.
  const address = newId()

  function sessionOf(username?: string) {
    const session = new Session<Person>(host, { readyState: 0, OPEN: 1 } as never, address)
    if (username) session.person = { userId: `demoUser${username}`, token: '' }
    return session
  }

  /** Gives the company a record of each kind with this id and name. They name each other, so who asks for it finds much. */
  function addKnown(known: string) {
    const isOwn = (kind: Kind<Document>) => !kind.shared && kind.name !== UserGroups.name
    const { database } = backend.store
    database.transaction(() => {
      for (const kind of allKinds.filter(({ shared }) => !shared)) {
        const links = Object.entries(linksOf(kind)).flatMap(([path, kinds]) => (kinds.some(isOwn) ? [path] : []))
        const named = (record: Document) => links.filter(path => valuesAt(record, path).length > 0).length
        const table = backend.store.table(kind, demoTenant)
        const [example] = table.find().sort((a, b) => named(b) - named(a))
        const change = (value: unknown) => (Array.isArray(value) ? [known] : value && known)
        const names = nameFields.filter(name => typeof valueAt(example, name) === 'string')
        if (example)
          database.put(table, {
            ...[...names, ...links].reduce((all, path) => changedAt(all, path, change), example),
            _id: known,
          })
      }
    })
  }

  return {
    backend,
    refuse: (groupId: string, module: ModuleName, ...names: string[]) => refuse(backend, groupId, module, ...names),
    addKnown,
    /** Without a name, that of a visitor who has not signed in. */
    sessionOf,
    personOf: (username: string) => new Me(backend, `demoUser${username}`),
    callAs: (username: string, name: string, ...args: unknown[]) => host.call(sessionOf(username), name, args),
    publishTo: (username: string, name: string, ...args: unknown[]) => host.publish(sessionOf(username), name, args),
  }
}

/** What a test puts wherever such a schema stands. */
type Given = Map<z.core.$ZodType, unknown[]>

/** What a method or publication takes, made up of this text as far as that can be told from outside. */
export const argumentsFor = ({ args }: Method | Publication, text: string, given?: Given) =>
  madeUp(args, text, given).filter((made): made is unknown[] => args.safeParse(made).success)

/** The first value has all that may be left out, the second nothing of it; together they have every choice. */
function madeUp(schema: z.core.$ZodType, text: string, given?: Given): unknown[] {
  const inside = (part: z.core.$ZodType) => madeUp(part, text, given)
  const wanted = given?.get(schema)
  if (wanted) return wanted
  const { def } = (schema as z.core.$ZodTypes)._zod
  switch (def.type) {
    case 'number':
      return [numberFor(schema as z.ZodNumber)]
    case 'boolean':
      return [true, false]
    case 'date':
      return [new Date()]
    case 'literal':
      return [def.values[0]]
    case 'enum':
      return Object.values(def.entries)
    case 'array':
      return inside(def.element).map(element => [element])
    case 'tuple':
      return sideBySide(def.items.map(inside))
    case 'union':
      return def.options.flatMap(inside)
    case 'object': {
      const names = Object.keys(def.shape)
      const values = sideBySide(Object.values(def.shape).map(inside))
      return values.map(row => Object.fromEntries(names.map((name, index) => [name, row[index]])))
    }
    case 'pipe':
      return inside(def.out)
    case 'lazy':
      return inside(def.getter())
    case 'record':
      return [{}]
    case 'optional':
    case 'nullable': {
      const [first, ...others] = inside(def.innerType)
      return [first, undefined, ...others.filter(value => value !== undefined)]
    }
    case 'default':
    case 'catch':
    case 'nonoptional':
    case 'readonly':
      return inside(def.innerType)
    default:
      return [text]
  }
}

/** Pages as long as they may be, and the first of them. */
const numberFor = ({ minValue, maxValue }: z.ZodNumber) =>
  maxValue !== null && maxValue < Number.MAX_SAFE_INTEGER ? maxValue : Math.max(0, minValue ?? 1)

/** Each value of each part at least once. Of two dates the first is the start of a time. */
function sideBySide(parts: unknown[][]): unknown[][] {
  const start = parts.findIndex(([value]) => value instanceof Date)
  const isTime = parts.filter(([value]) => value instanceof Date).length > 1
  const length = Math.max(1, ...parts.map(values => values.length))
  return Array.from({ length }, (_, index) =>
    parts.map((values, part) => (isTime && part === start ? new Date(0) : values[index % values.length])),
  )
}

export type Question = [publication: string, ...args: unknown[]]

/** All that can be subscribed to, with arguments that are made up of this text. */
export const everyQuestion = (text: string, given?: Given): Question[] =>
  Object.entries<Publication>(publications).flatMap(([name, entry]) =>
    argumentsFor(entry, text, given).map((args): Question => [name, ...args]),
  )

/** All that a kind of record can be searched by, with values that one of them has or that the form offers. */
export function everySearch(kind: RecordKind, record: Document): object[] {
  const storedIn = (field: string) => [valueAt(record, field)].flat()[0]
  const asTyped = (value: unknown) => (value instanceof Date ? value : String(value))
  const day = new Date(Date.now() - 100 * 86_400_000)
  const typed = Object.entries<Criterion>(recordKinds[kind].criteria).flatMap(([key, { field, value }]) => {
    const stored = storedIn(field)
    const ranges = [day, { $gte: day }, { start: 1, end: 500 }]
    return [stored, `${stored}`, [stored], true, false, 'true', 'false', 100, ...ranges]
      .filter(each => searchValues[value].safeParse(each).success)
      .map(each => ({ [key]: each }))
  })
  const { filterType } = recordKinds[kind]
  const saved = (filterType ? FieldsForFiltersTemplate[filterType] : []).map(({ key }) => ({
    filterSearch: true,
    allConditions: [
      { field: key, condition: 'included', queryValue: asTyped(storedIn(key === 'endDate' ? 'date' : key)) },
    ],
  }))
  return [{}, ...typed, ...saved]
}
