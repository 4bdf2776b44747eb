import type { Kind } from 'backend/platform/kinds'
import { areThere } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { recordTables } from 'backend/platform/recordTables'
import { visibleColumns } from 'model/accounts/rights'
import { CompanyRecord } from 'model/companies/companies'
import { companyFieldKeys } from 'model/companies/kind'
import { ContactRecord } from 'model/contacts/contacts'
import { contactFieldKeys } from 'model/contacts/kind'
import { importTypes } from 'model/platform/codes'
import { clean, type FieldError, validate } from 'model/platform/schema'
import { optionsOf, valuesForAdd } from 'model/record/customFieldValues'
import type { ValueRecord } from 'model/record/dictionaries'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportRequest, ImportType } from 'model/record/imports'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { CsvColumn } from './csv'
import {
  cellMeanings,
  datesLike,
  isRuined,
  type Meaning,
  type Row,
  type Tell,
  type Told,
  type Value,
  wholeText,
} from './importCells'
import { choicesOf, finder, type Named, workless } from './importChoices'
import { makerFor } from './importMakers'
import { OwnCompanyCategories, OwnContactCategories } from './kinds'
import { madeBy } from './newRecords'
import { ownFieldsOf } from './ownFields'

interface ImportTarget {
  record: RecordKind
  schema: typeof ContactRecord | typeof CompanyRecord
  fieldKeys: FieldKey[]
  categories: Kind<ValueRecord>
}

export const importTargets: Record<ImportType, ImportTarget> = {
  [importTypes.Contact]: {
    record: 'contact',
    schema: ContactRecord,
    fieldKeys: contactFieldKeys,
    categories: OwnContactCategories,
  },
  [importTypes.Company]: {
    record: 'company',
    schema: CompanyRecord,
    fieldKeys: companyFieldKeys,
    categories: OwnCompanyCategories,
  },
}

export interface ReadRow {
  /** What the add form would have made of it. */
  record: Row
  errors: { name: string; type: FieldError['type'] | 'invalidDate'; max?: number }[]
  /** What the record does without, such as names of what is not there to be chosen. */
  told: Told[]
}

/** What makes or links other records, in this order: a refused row does neither. */
const forTakenRows = ['contactSource', 'tagIds', 'contacts', 'company']

export interface Run {
  /** When the import began. */
  begun?: number
  /** Whether this row was taken before a restart. */
  isRepeated?(): boolean
  /** Given where it only tells what would become of the rows: so many entries of each field would be made. */
  counts?: Record<string, number>
}

/**
 * Turns the cells of a row into a record, with the fields that the person may see. Makes the entries that it needs. A row
 * that says when it was added keeps that day; others get the one given.
 */
export function rowReader(
  me: Me,
  request: ImportRequest,
  columns: CsvColumn[],
  run: Run,
): (cells: string[], createdAt: Date) => ReadRow {
  const { groupId, responsibleUser } = request
  const { record, schema, fieldKeys } = importTargets[request.type]
  const { module } = recordKinds[record]
  const fields = visibleColumns(me.rights, module, fieldKeys)
    .filter(
      ({ importable, field }) => importable && request.mappings.some(({ mapFieldName }) => mapFieldName === field),
    )
    .map(key => ({
      ...key,
      valuesIn: mapped(request, columns, key.field),
      meaning: meaningOf(me, request, key, run),
    }))
  const dates = fields.filter(({ isDate }) => isDate).map(({ field }) => field)
  const plain = fields.filter(({ field }) => !forTakenRows.includes(field))
  const linking = forTakenRows.flatMap(wanted => fields.filter(({ field }) => field === wanted))

  const definitions = ownFieldsOf(me, record)
  const ownFields = definitions.map(definition => {
    const { _id, name, type, multi } = definition
    const options = optionsOf(definition).map((option): Named => [option.name, option._id])
    return {
      id: _id,
      name,
      valuesIn: mapped(request, columns, _id, true),
      held:
        options.length > 0
          ? finder(options, multi || type === 'checkbox')
          : (values: Value[], tell: Tell) => values.map(({ text }) => wholeText(text, tell)),
    }
  })

  return (cells, createdAt) => {
    const told: Told[] = []
    const tellOf =
      (name: string): Tell =>
      (value, type = 'leftOut') =>
        told.push({ type, name, value })
    function meant({ field, valuesIn, meaning }: (typeof fields)[number], row?: Row) {
      const tell = tellOf(field)
      const values = valuesIn(cells, tell)
      const value = values.length > 0 ? meaning(values, tell, row) : undefined
      return value === undefined ? {} : { [field]: value }
    }
    const own = ownFields.map(({ id, name, valuesIn, held }) => {
      const tell = tellOf(name)
      return [id, held(valuesIn(cells, tell), tell)]
    })
    const typed: Partial<ContactRecord> = {}
    for (const field of plain) Object.assign(typed, meant(field))
    const made = madeBy(me, {
      createdAt,
      ...typed,
      customFields: valuesForAdd(definitions, Object.fromEntries(own)),
      responsibleUser,
      groupId: groupId || 'none',
      importedAt: new Date(),
    })
    const document = clean(schema, prepareReachable(made)) as ReadRow['record']
    const errors = validate(schema, document).map(({ name, type, max }) => {
      const [field = ''] = name.split('.')
      return { name: field, type: dates.includes(field) ? ('invalidDate' as const) : type, max }
    })
    if (errors.length === 0) for (const field of linking) Object.assign(document, meant(field, document))
    return { record: document, errors, told }
  }
}

/** Finds the filled cells of the columns that go to a field. */
function mapped({ mappings }: ImportRequest, columns: CsvColumn[], key: string, isOwn = false) {
  const sources = mappings
    .filter(({ mapFieldName, customField = false }) => mapFieldName === key && customField === isOwn)
    .flatMap(({ importFieldName, type }) =>
      columns.filter(({ name }) => name === importFieldName).map(({ index }) => ({ index, type })),
    )
  return (cells: string[], tell: Tell): Value[] =>
    sources.flatMap(({ index, type }) => {
      const text = cells[index]
      if (!text) return []
      if (!isRuined(text)) return { text, type }
      tell(text)
      return []
    })
}

function meaningOf(me: Me, { type, dateFormat }: ImportRequest, { field, isDate, multi }: FieldKey, run: Run): Meaning {
  if (cellMeanings[field]) return cellMeanings[field]
  if (isDate) return datesLike(dateFormat)
  const { record, categories } = importTargets[type]
  const choices = choicesOf(me, field, categories)
  if (!choices)
    return (values, tell) =>
      wholeText(
        values
          .map(({ text }) => text)
          .join(' ')
          .replace(/\s+/g, ' '),
        tell,
      )
  // What a trial would make is not there yet, and people may delete an entry while rows come in that name it.
  const isThere = (id: string) => !!run.counts || areThere(me, recordTables[record], field, [id])
  const find = finder(choices, multi, {
    make: makerFor(me, field, run),
    isFree: field === 'contacts' ? workless(me, run.begun) : isThere,
  })
  return multi ? find : (values, tell, row) => find(values, tell, row)[0]
}
