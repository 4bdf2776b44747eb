import type { Document } from 'live/selector'
import { readableName } from 'model/files/files'
import type { ProductRecord } from 'model/products/products'
import { withTotals } from 'model/products/stock'
import { prepareReachable } from './reachable'

/** The stored records of all companies, as an upgrade reads and changes them. */
export interface StoredRecords {
  /** Nothing given back: the record stays as it is. */
  changeEach(kind: string, change: (document: Document & Record<string, unknown>) => object | undefined): void
  /** Gives documents that all companies share to a folder that lacks them. */
  share(kind: string, documents: readonly Document[]): void
}

type Upgrade = (records: StoredRecords) => void

/** A field that newer records have from the start: `lacking('notes', { isPinned: false })`. */
export const lacking =
  (kind: string, fields: object): Upgrade =>
  records =>
    records.changeEach(kind, document => ({ ...fields, ...document }))

/** Fields that nobody reads any more. */
const without =
  (kind: string, ...names: string[]): Upgrade =>
  records =>
    records.changeEach(kind, document =>
      names.some(name => name in document)
        ? Object.fromEntries(Object.entries(document).filter(([name]) => !names.includes(name)))
        : undefined,
    )

/** What records are found by is worked out anew: an extension was once kept as a part of the number. */
const withLookups =
  (kind: string): Upgrade =>
  records =>
    records.changeEach(kind, document => prepareReachable(document as object))

interface OldColumn {
  name?: string
  langKey?: string
  field?: string
}

/** The tables of money once knew their columns by `name`. */
function withColumnFields({ settings, ...user }: Record<string, unknown>): object {
  const tables = settings as Record<string, { fields?: OldColumn[] }>
  const changed = ['expenseTable', 'incomeTable', 'reportTable'].map(table => {
    const fields = tables[table]?.fields?.map(({ name, langKey: _, ...column }) => ({ field: name, ...column }))
    return [table, { ...tables[table], fields }]
  })
  return { ...user, settings: { ...tables, ...Object.fromEntries(changed) } }
}

/**
 * What brings the data folders of earlier versions up to date. Each is done once, in this order, so only ever add to the
 * end. A field that is added to a record needs one, unless it may be missing.
 */
export const upgrades: Upgrade[] = [
  without('contact', 'leads'),
  without('companies', 'leads'),
  without('report', 'expenses', 'incomes'),
  records => records.changeEach('users', withColumnFields),
  withLookups('contact'),
  withLookups('companies'),
  records => records.changeEach('files', file => ({ ...file, name: readableName(String(file.name)) })),
  records => records.changeEach('products', product => withTotals(product as unknown as ProductRecord)),
]
