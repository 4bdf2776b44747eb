import {
  ContactCategories,
  Countries,
  Currencies,
  type Guarded,
  type Kind,
  Tenants,
  UserGroups,
  Users,
} from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { forgetters } from 'backend/platform/memory'
import { type RecordOf, recordTables } from 'backend/platform/recordTables'
import { textIn } from 'backend/platform/texts'
import type { Document } from 'live/selector'
import { mostKept, sizeOf } from 'live/server/Recent'
import type { Table } from 'live/server/Table'
import { isHidden, type ModuleName, visiblePart } from 'model/accounts/rights'
import { fullName } from 'model/accounts/userHelpers'
import { builtInSources } from 'model/platform/codes'
import { type LanguageCode, nameIn } from 'model/platform/reference'
import type { CustomFieldDefinition } from 'model/record/customFields'
import type { ValueRecord } from 'model/record/dictionaries'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { customValues } from './comparisons'
import { ContactSources, CustomFieldsOf, Tags } from './kinds'

/** What stands in a row of such a record, made of what the person may see of it. */
export interface RowsOf<Name extends RecordKind, Row extends Document> {
  kind: Name
  row(seen: Partial<RecordOf[Name]> & Document, names: Names): Row
}

/** A row has no room for more, and a page of long texts would hold everybody up. */
const longestCell = 300

export const shortened = <Text extends string | undefined>(text: Text): Text =>
  (text && text.length > longestCell ? `${text.slice(0, longestCell).replace(/[\uD800-\uDBFF]$/, '')}…` : text) as Text

type Look = [table: Pick<Table<Document>, 'get'>, id: string, found: Document | undefined]
type WiderLook = [table: Pick<Table<Document>, 'lookUp'>, path: string, id: string, found: Document[]]

interface Kept {
  row: Document
  definitions?: CustomFieldDefinition[]
  /** All that the row names. It holds for as long as this stays the same. */
  looks: Look[]
  widerLooks: WiderLook[]
}

const holds = ({ looks, widerLooks }: Pick<Kept, 'looks' | 'widerLooks'>) =>
  looks.every(([table, id, found]) => table.get(id) === found) &&
  widerLooks.every(([table, path, id, found]) => {
    const now = table.lookUp(path, id)
    return now.length === found.length && now.every((document, index) => document === found[index])
  })

/** Rows by the list, the rights with which they are seen, and the language: five hundred open lists share theirs. */
let keptRows = new WeakMap<object, WeakMap<object, Map<string, WeakMap<Document, Kept>>>>()
let rowsSize = 0
const asRoot = {}

export function rowMaker<Name extends RecordKind, Row extends Document>(me: Me, { kind, row }: RowsOf<Name, Row>) {
  const { rights } = me
  const { module, customFields } = recordKinds[kind]
  const definitions = me.lookUp(CustomFieldsOf, 'type', customFields)[0]?.settings
  const language = me.user.profile.language ?? 'az'
  const kept = rowsSeenBy(row, rights?.isRoot ? asRoot : (rights?.access ?? {}), language)

  return (document: RecordOf[Name]): Row => {
    const known = kept.get(document)
    if (known && known.definitions === definitions && holds(known)) return known.row as Row
    const names = new Names(me, language, definitions)
    const made = withoutMissing(row(visiblePart(rights, module, document), names))
    if (!names.arePersonal) {
      kept.set(document, { row: made, definitions, looks: names.looks, widerLooks: names.widerLooks })
      noteSize(made)
    }
    return made
  }
}

/** The rows of these records, which the person sees. */
export const rowsOf = <Name extends RecordKind, Row extends Document>(
  me: Me,
  list: RowsOf<Name, Row>,
  records: RecordOf[Name][],
): Row[] => records.map(rowMaker(me, list))

/** Open lists make their few rows again. */
function noteSize(row: Document) {
  rowsSize += sizeOf(row)
  if (rowsSize >= mostKept) forgetRows()
}

function forgetRows(): number {
  const size = rowsSize
  keptRows = new WeakMap()
  rowsSize = 0
  return size
}
forgetters.add(forgetRows)

function rowsSeenBy(list: object, audience: object, language: string) {
  const byAudience = keptRows.get(list) ?? new WeakMap<object, Map<string, WeakMap<Document, Kept>>>()
  keptRows.set(list, byAudience)
  const byLanguage = byAudience.get(audience) ?? new Map<string, WeakMap<Document, Kept>>()
  byAudience.set(audience, byLanguage)
  const rows = byLanguage.get(language) ?? new WeakMap<Document, Kept>()
  byLanguage.set(language, rows)
  return rows
}

/** A field that is missing must not hide what another publication brings of the same record. */
const withoutMissing = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined)) as Row

/** Turns the ids in a record into the names that its row shows. No id gives no name. */
export class Names {
  readonly looks: Look[] = []
  readonly widerLooks: WiderLook[] = []
  /** Something in the row depends on who looks, not only on the rights. */
  arePersonal = false

  constructor(
    private readonly me: Me,
    private readonly language: LanguageCode,
    private readonly definitions: CustomFieldDefinition[] = [],
  ) {}

  of<Doc extends Document>(kind: Kind<Doc>, id: string | null | undefined): Doc | undefined {
    if (!id || id === 'none') return undefined
    const table = this.me.table(kind)
    const found = table.get(id)
    this.looks.push([table, id, found])
    if (!found) return undefined
    const { groupId = 'none' } = found as Guarded
    if (kind.guarded && groupId !== 'none') this.arePersonal = true
    return this.me.maySee(kind, found) ? found : undefined
  }

  /** The same of a record, with what the person may know of it. */
  seen<Name extends RecordKind>(kind: Name, id: string | undefined): (Partial<RecordOf[Name]> & Document) | undefined {
    const found = this.of(recordTables[kind] as Kind<RecordOf[Name]>, id)
    return found && visiblePart(this.me.rights, recordKinds[kind].module, found)
  }

  /** Whether the person may see such records at all. */
  shows = (module: ModuleName) => this.me.can(module, 'show')

  /** Whether he may see what is worked out for this field. */
  knows = (module: ModuleName, field: string) => !isHidden(this.me.rights, module, field)

  /** The one that an amount is in: the company's own where nothing says so. */
  currency(id: string | undefined) {
    return this.of(Currencies, id ?? this.of(Tenants, this.me.tenantId)?.currency)
  }

  /**
   * All records that name this one at a path, whoever may see them: what a row says of them in sums and counts is worked
   * out again when one comes, goes or changes.
   */
  all<Doc extends Document>(kind: Kind<Doc>, path: string, id: string): Doc[] {
    const table = this.me.table(kind)
    const found = table.lookUp(path, id)
    this.widerLooks.push([table, path, id, found])
    return found
  }

  /** Whoever has left has no name any more, but what he did stays his. */
  user(id: string | undefined) {
    const user = this.of(Users, id)
    if (user) return fullName(user)
    return id && id !== 'none' ? textIn(this.language)('deleted_user') : undefined
  }

  /** "none" is everybody, which the client says in its own words. */
  group = (id = 'none') => (id === 'none' ? id : this.of(UserGroups, id)?.name)

  tags = (ids: string[] | undefined) => ids?.flatMap(id => this.of(Tags, id)?.name ?? [])

  source = (id = '') => this.of(ContactSources, id)?.value ?? builtInSources[id]

  /** One of the service's categories, in the person's language, or one of the company's own. */
  category(own: Kind<ValueRecord>, id: string | undefined) {
    const builtIn = this.of(ContactCategories, id)
    return builtIn ? nameIn(builtIn, this.language) : this.of(own, id)?.value
  }

  country(id: string | undefined) {
    const country = this.of(Countries, id)
    return country && nameIn(country, this.language)
  }

  /** What the company's own fields hold, by the field's id. */
  custom(record: Document) {
    const texts = this.definitions.map(({ _id, type, selects = [], checkbox = [] }) => {
      const values = customValues(record, _id)
      if (type === 'input' || type === 'textarea') return [_id, values.join()]
      const chosen = [...selects, ...checkbox].filter(option => values.includes(option._id))
      return [_id, chosen.map(({ name }) => name).join(', ')]
    })
    return Object.fromEntries(texts.filter(([, text]) => text)) as Record<string, string>
  }
}

interface Described extends Document {
  createdAt?: Date
  responsibleUser?: string
  author?: string
  groupId?: string
  tagIds?: string[]
  contactSource?: string
}

/** What the rows of all lists have. */
export const commonCells = (record: Described, names: Names) => ({
  _id: record._id,
  createdAt: record.createdAt,
  responsibleUser: names.user(record.responsibleUser),
  responsibleUserId: record.responsibleUser,
  author: names.user(record.author),
  groupId: names.group(record.groupId),
  tagIds: names.tags(record.tagIds),
  contactSource: names.source(record.contactSource),
  custom: names.custom(record),
})
