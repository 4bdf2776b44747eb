import type { Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { type Document, type Sort, valueAt } from 'live/selector'
import type { SortNames } from 'live/server/Order'
import type { Adding } from 'live/server/Table'
import { isHidden } from 'model/accounts/rights'
import type { LanguageCode } from 'model/platform/reference'
import type { Search } from 'model/record/criteria'
import { columnsOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { type RowsOf, rowMaker } from './rows'
import { askedOf, readSearch, searchTest } from './search'

/** A list of one kind of record, with the orders that it can have. */
export interface RecordList<Name extends RecordKind, Row extends Document> extends RowsOf<Name, Row> {
  /** The order until somebody sorts; else the newest stands first. */
  firstOrder?: Sort
  /** Sort keys that hold ids, with the names that they are sorted by: `{ category: [ProductCategories, 'name'] }`. */
  sortedByName?: Record<string, [kind: Kind<Document>, path: string | ((language: LanguageCode) => string)]>
  /** Orders that no column has, by their names; whoever may not see one of their fields does not get them. */
  orders?: Record<string, { fields: readonly string[]; sort: Sort; names: SortNames }>
}

/** One page of a list, in order, as the signed-in person may see it; `chosen` leaves only records with these ids. */
export function pageOf<Name extends RecordKind, Row extends Document>(
  me: Me,
  list: RecordList<Name, Row>,
  rows: number,
  offset: number,
  sort?: Sort | null,
  search?: Search,
  chosen?: ReadonlySet<string>,
): Row[] {
  const { kind } = list
  me.needs(recordKinds[kind].module, 'show')
  const fits = searchTest(me, kind, search)
  const only = chosen ? (document: Document) => chosen.has(document._id) && (!fits || fits(document)) : fits
  return me.page(recordTables[kind], { ...orderOf(me, list, sort), only }, offset, rows).map(rowMaker(me, list))
}

export const countOf = (me: Me, kind: RecordKind, search?: Search): number =>
  me.needs(recordKinds[kind].module, 'show').count<Document>(recordTables[kind], searchTest(me, kind, search))

/** The same for a list that stays open: it follows each change, unless it would have to be counted anew every time. */
export function followedTotal(me: Me, kind: RecordKind, typed?: object) {
  const table = recordTables[kind] as Kind<Document>
  const { test, name } = askedOf(me.needs(recordKinds[kind].module, 'show'), kind, readSearch(kind, typed))
  if (!name || (table.guarded === 'withOwner' && !me.isRoot)) return []
  const { count } = me.total(table, { test, name: `count ${name}` }, counting)
  return [{ _id: kind, count }]
}

const counting: Adding<Document, { count: number }> = {
  none: () => ({ count: 0 }),
  add(total, _, sign) {
    total.count += sign
  },
}

type Sorted = Pick<RecordList<RecordKind, Document>, 'kind' | 'firstOrder' | 'sortedByName' | 'orders'>

function orderOf(
  me: Me,
  { kind, firstOrder = orderBy('createdAt', -1), sortedByName = {}, orders = {} }: Sorted,
  sort: Sort | null | undefined,
) {
  const { module } = recordKinds[kind]
  const columns = columnsOf(kind)
  // The order of a hidden column would tell what stands in it.
  const seesAll = (fields: readonly string[]) => !fields.some(field => isHidden(me.rights, module, field))
  const [own] = Object.entries(orders).flatMap(([name, order]) => (sort?.[name] && seesAll(order.fields) ? order : []))
  if (own) return own
  const isAllowed = (key: string) => columns.some(({ sortBy }) => sortBy === key) && seesAll([key])
  const asked = Object.entries(sort ?? {}).find(([key]) => isAllowed(key))
  if (!asked) return { sort: firstOrder }
  const [key, direction] = asked
  const named = sortedByName[key]
  return named ? { sort: { [key]: direction }, names: sortNames(me, ...named) } : { sort: orderBy(key, direction) }
}

/** Of records with the same value, such as the payments of one day, the newest stands first. */
export const orderBy = (key: string, direction: 1 | -1): Sort =>
  key === 'createdAt' ? { createdAt: direction } : { [key]: direction, createdAt: -1 }

/** The order tells nothing of names that the person may not see. Whoever sees the same ones shares it. */
function sortNames(me: Me, kind: Kind<Document>, path: string | ((language: LanguageCode) => string)) {
  const table = me.table(kind)
  const name = typeof path === 'string' ? path : path(me.user.profile.language ?? 'az')
  const isSeen = me.sees(kind)
  const all = table.find()
  const names = new Map<unknown, unknown>(all.filter(isSeen).map(document => [document._id, valueAt(document, name)]))
  const variant = [name, ...all.flatMap(({ _id }) => (names.has(_id) ? [] : _id))].join(' ')
  return { version: table.version, variant, of: (value: unknown) => names.get([value].flat()[0]) }
}
