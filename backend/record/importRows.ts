import {
  ClientCompanies,
  ContactCategories,
  ContactSources,
  Contacts,
  type Kind,
  OwnCompanyCategories,
  OwnContactCategories,
  Tags,
} from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { textIn } from 'backend/platform/texts'
import { visibleColumns } from 'model/accounts/rights'
import { CompanyRecord } from 'model/companies/companies'
import { companyFieldKeys } from 'model/companies/kind'
import { ContactRecord } from 'model/contacts/contacts'
import { contactFieldKeys } from 'model/contacts/kind'
import { importTypes } from 'model/platform/codes'
import { fold } from 'model/platform/letters'
import { languageCodes } from 'model/platform/reference'
import { clean, type FieldError, validate } from 'model/platform/schema'
import { optionsOf, valuesForAdd } from 'model/record/customFieldValues'
import type { ValueRecord } from 'model/record/dictionaries'
import type { FieldKey } from 'model/record/fieldKeys'
import { fileDates } from 'model/record/fileDates'
import type { ImportRequest, ImportType } from 'model/record/imports'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { longestTag } from 'model/record/tags'
import type { CsvColumn } from './csv'
import { mayTag, ownFieldsOf } from './dictionaries'
import { madeBy } from './newRecords'
import { tagNamed } from './tags'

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

interface ReadRow {
  /** What the add form would have made of it. */
  record: ContactRecord | CompanyRecord
  errors: { name: string; type: FieldError['type'] | 'invalidDate' }[]
  /** What the record does without, such as names of what is not there to be chosen. */
  leftOut: LeftOut[]
}

export interface LeftOut {
  /** The key of the field, or the name that the company gave it. */
  name: string
  value: string
}

/** What stands for something else: a refused row makes no tags and links nobody. */
const forTakenRows = ['tagIds', 'contacts']

/**
 * Turns the cells of a row into a record, with the fields that the person may see. Makes the tags that it needs. A row
 * that says when it was added keeps that day; others get the one given.
 */
export function rowReader(
  me: Me,
  request: ImportRequest,
  columns: CsvColumn[],
  begun: number,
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
      meaning: meaningOf(me, request, key, begun),
    }))
  const dates = fields.filter(({ isDate }) => isDate).map(({ field }) => field)

  const definitions = ownFieldsOf(me, record)
  const ownFields = definitions.map(definition => {
    const { _id, name, type, multi } = definition
    const options = optionsOf(definition).map((option): Named => [option.name, option._id])
    return {
      ...{ id: _id, name, valuesIn: mapped(request, columns, _id, true) },
      held:
        options.length > 0
          ? finder(options, multi || type === 'checkbox')
          : (values: Value[]) => values.map(({ text }) => text),
    }
  })

  return (cells, createdAt) => {
    const leftOut: LeftOut[] = []
    const leaveOut = (name: string) => (value: string) => leftOut.push({ name, value })
    const meant = (wanted: typeof fields) =>
      wanted.flatMap(({ field, valuesIn, meaning }) => {
        const values = valuesIn(cells)
        const value = values.length > 0 ? meaning(values, leaveOut(field)) : undefined
        return value === undefined ? [] : [[field, value]]
      })
    const own = ownFields.map(({ id, name, valuesIn, held }) => [id, held(valuesIn(cells), leaveOut(name))])
    const made = madeBy(me, {
      createdAt,
      ...(Object.fromEntries(
        meant(fields.filter(({ field }) => !forTakenRows.includes(field))),
      ) as Partial<ContactRecord>),
      customFields: valuesForAdd(definitions, Object.fromEntries(own)),
      responsibleUser,
      groupId: groupId || 'none',
      importedAt: new Date(),
    })
    const document = clean(schema, prepareReachable(made)) as ReadRow['record']
    const errors = validate(schema, document).map(({ name, type }) => {
      const [field = ''] = name.split('.')
      return { name: field, type: dates.includes(field) ? ('invalidDate' as const) : type }
    })
    const links = errors.length > 0 ? [] : meant(fields.filter(({ field }) => forTakenRows.includes(field)))
    return { record: { ...document, ...Object.fromEntries(links) }, errors, leftOut }
  }
}

interface Value {
  text: string
  /** The kind of phone, e-mail address or profile. */
  type?: string
}

/** Finds the filled cells of the columns that go to a field. */
function mapped({ mappings }: ImportRequest, columns: CsvColumn[], key: string, isOwn = false) {
  const sources = mappings
    .filter(({ mapFieldName, customField = false }) => mapFieldName === key && customField === isOwn)
    .flatMap(({ importFieldName, type }) =>
      columns.filter(({ name }) => name === importFieldName).map(({ place }) => ({ place, type })),
    )
  return (cells: string[]): Value[] =>
    sources.flatMap(({ place, type }) => {
      const text = cells[place]
      return text ? [{ text, type }] : []
    })
}

// What the cells of a field mean

type Meaning = (values: Value[], leaveOut: (name: string) => void) => unknown

const partsOf = (text: string) =>
  text
    .split(/[,;\n]|:::| \/ /)
    .map(part => part.trim())
    .filter(Boolean)

/** Nobody has more phones, and a cell may hold thousands. */
const mostEntries = 100

const entriesWith =
  (key: string): Meaning =>
  (values, leaveOut) => {
    const entries = values.flatMap(({ text, type }) => partsOf(text).map(part => ({ type, part })))
    for (const { part } of entries.slice(mostEntries)) leaveOut(part)
    return entries.slice(0, mostEntries).map(({ type, part }) => ({ type, [key]: part }))
  }

const entryLists: Record<string, Meaning> = {
  phones: entriesWith('number'),
  emails: entriesWith('value'),
  social: entriesWith('link'),
}

/** "0/0/00" is how Outlook says that nobody has entered one. */
const noDate = /^[0\s./:-]*$/

function meaningOf(
  me: Me,
  { type, dateFormat }: ImportRequest,
  { field, isDate, multi }: FieldKey,
  begun: number,
): Meaning {
  if (entryLists[field]) return entryLists[field]
  if (isDate) {
    const dates = fileDates(dateFormat)
    return ([value]) => (noDate.test(value!.text) ? undefined : (dates?.read(value!.text) ?? new Date(Number.NaN)))
  }
  const choices = choicesOf(me, field, importTargets[type].categories)
  if (!choices) return ([value]) => value!.text
  const find = finder(choices, multi, {
    make: field === 'tagIds' ? tagMaker(me) : undefined,
    isFree: field === 'contacts' ? workless(me, begun) : undefined,
  })
  return multi ? find : (values, leaveOut) => find(values, leaveOut)[0]
}

/** A column that was taken for tags by mistake must not bury the company's own. */
const mostNewTags = 500

/** Makes tags as the add form does, for those who may. */
function tagMaker(me: Me): (name: string) => string | undefined {
  let free = mayTag(me) ? mostNewTags : 0
  return name => (name.length <= longestTag && free-- > 0 ? tagNamed(me, name) : undefined)
}

/** Nobody is taken away from his company, nor from the one that an earlier row has linked him with. */
function workless(me: Me, begun: number): (contact: string) => boolean {
  const linked = new Set<string>()
  return id => {
    const contact = me.get(Contacts, id)
    if (!contact || linked.has(id)) return false
    linked.add(id)
    // Before a restart, this import may have linked him itself.
    const { importedAt } = me.get(ClientCompanies, contact.company ?? '') ?? {}
    return !contact.company || (importedAt !== undefined && importedAt.valueOf() >= begun)
  }
}

type Named = [name: string, id: string]

/** Of several people or companies with one name, nobody knows which is meant. */
function unmistakable(choices: Named[]): Named[] {
  const ids = new Map<string, string>()
  for (const [name, id] of choices) {
    const known = fold(name.trim())
    ids.set(known, ids.has(known) ? '' : id)
  }
  return [...ids]
}

/** What a field chooses from, under every name that it has. Nothing for a field that holds its text. */
function choicesOf(me: Me, field: string, categories: Kind<ValueRecord>): Named[] | undefined {
  const entries = (kind: Kind<ValueRecord>) => me.find(kind).map(({ _id, value }): Named => [value, _id])
  switch (field) {
    case 'contactCategory': {
      const shared = me.find(ContactCategories).flatMap(({ _id, name, i18n = {} }) => {
        const names = [name, ...Object.values(i18n).map(translated => translated.name ?? name)]
        return names.map((each): Named => [each, _id])
      })
      return [...shared, ...entries(categories)]
    }
    case 'contactSource':
      return entries(ContactSources)
    case 'tagIds':
      return me.find(Tags).map(({ _id, name }) => [name, _id])
    case 'company':
      return me.can('companies', 'show')
        ? unmistakable(me.find(ClientCompanies).map(({ _id, companyname }) => [companyname, _id]))
        : []
    case 'contacts':
      return me.can('contacts', 'show')
        ? unmistakable(me.find(Contacts).map(({ _id, contactname }) => [contactname, _id]))
        : []
    case 'gender':
      return languageCodes.flatMap(language =>
        ['male', 'female'].map((gender): Named => [textIn(language)(`accounts.${gender}`), gender]),
      )
  }
}

interface FinderRules {
  make?(name: string): string | undefined
  isFree?(id: string): boolean
}

/** Finds what is chosen by its name. Where several can be, a text that is no name may be a list of them. */
function finder(choices: Named[], multi = false, { make, isFree = () => true }: FinderRules = {}) {
  const ids = new Map(choices.map(([name, id]) => [fold(name.trim()), id]))
  return (values: Value[], leaveOut: (name: string) => void): string[] =>
    values.flatMap(({ text }) => {
      const names = !multi || ids.has(fold(text)) ? [text] : partsOf(text)
      return names.flatMap(name => {
        const id = ids.get(fold(name)) ?? make?.(name)
        if (id) ids.set(fold(name), id)
        if (id && isFree(id)) return id
        leaveOut(name)
        return []
      })
    })
}
