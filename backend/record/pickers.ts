import { answers, feeds } from 'backend/platform/answers'
import { ClientCompanies, Contacts } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { type RecordOf, recordTables, seenRecord } from 'backend/platform/recordTables'
import { type Document, valueAt } from 'live/selector'
import { isHidden, visiblePart } from 'model/accounts/rights'
import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import { partOf } from 'model/platform/schema'
import {
  CompanyNameRow,
  ContactNameRow,
  DealNameRow,
  ProductNameRow,
  ProjectNameRow,
  pickerMethods,
  pickerPublications,
} from 'model/record/pickerMethods'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'

/** As many as a person looks through before typing one more letter. */
export const mostSuggestions = 20

export const pickerAnswers = answers(pickerMethods, {
  checkContactIdandName: (me, id, name) => isNameOf(me, 'contact', id, name),
  checkCompanyIdandName: (me, id, name) => isNameOf(me, 'company', id, name),
  checkLeadIdandName: (me, id, name) => isNameOf(me, 'deal', id, name),
  checkProjectIdandName: (me, id, name) => isNameOf(me, 'project', id, name),
  checkProductIdandName: (me, id, name) => isNameOf(me, 'product', id, name),
})

export const pickerFeeds = feeds(pickerPublications, {
  contactNamesOnly: (me, typed, companyId) => ({
    contact_names: suggestions(me, 'contact', typed, {
      only: contact => !companyId || isHidden(me.rights, 'contacts', 'company') || contact.company === companyId,
    }).map(contact => {
      const company = employerOf(me, contact)
      const { companyname, voen }: Partial<CompanyRecord> = company ? visiblePart(me.rights, 'companies', company) : {}
      return partOf(ContactNameRow, {
        ...visiblePart(me.rights, 'contacts', contact),
        companyname,
        companyvoen: voen,
        connected: !!contact.company,
      })
    }),
  }),
  companiesNamesOnly: (me, typed, contactId) => {
    const contact = contactId ? me.get(Contacts, contactId) : undefined
    const employer = contact && employerOf(me, contact)?._id
    const companies = suggestions(me, 'company', typed)
    const inOrder = [
      ...companies.filter(({ _id }) => _id === employer),
      ...companies.filter(({ _id }) => _id !== employer),
    ]
    return {
      company_names: inOrder.map(company => partOf(CompanyNameRow, visiblePart(me.rights, 'companies', company))),
    }
  },
  leadNamesOnly: (me, typed) => ({
    lead_names: suggestions(me, 'deal', typed).map(deal => partOf(DealNameRow, deal)),
  }),
  projectNamesOnly: (me, typed) => ({
    project_names: suggestions(me, 'project', typed).map(project => partOf(ProjectNameRow, project)),
  }),
  productNamesOnly: (me, typed) => ({
    product_names: suggestions(me, 'product', typed, {
      codes: ({ barcode, variants = [] }) =>
        isHidden(me.rights, 'products', 'barcode') ? [] : [barcode, ...variants.map(variant => variant.barcode)],
    }).map(product => partOf(ProductNameRow, visiblePart(me.rights, 'products', product))),
  }),
})

function employerOf(me: Me, contact: ContactRecord) {
  const { company } = visiblePart(me.rights, 'contacts', contact)
  return company ? me.get(ClientCompanies, company) : undefined
}

interface Narrowing<Doc> {
  only?(document: Doc): boolean
  /** What else the record is found by, from its beginning. */
  codes?(document: Doc): string[]
}

/** Names that begin with the text, then those with such a word, as a surname is, then those that hold it anywhere. */
export function suggestions<Name extends RecordKind>(
  me: Me,
  kind: Name,
  typed: string,
  { only = () => true, codes = () => [] }: Narrowing<RecordOf[Name]> = {},
): RecordOf[Name][] {
  const { module, nameField } = recordKinds[kind]
  const wanted = fold(typed.trim())
  if (!wanted || !me.can(module, 'show')) return []
  const likeliness = (document: RecordOf[Name]) => {
    const name = foldedName(document, nameField)
    if (name.startsWith(wanted) || codes(document).some(code => fold(code).startsWith(wanted))) return 3
    if (!name.includes(wanted)) return 0
    return name.includes(` ${wanted}`) ? 2 : 1
  }
  const found: RecordOf[Name][] = []
  for (const wish of [3, 2, 1]) {
    const query = {
      sort: { [nameField]: 1 },
      only: (each: RecordOf[Name]) => likeliness(each) === wish && only(each),
    } as const
    if (found.length < mostSuggestions)
      found.push(...me.page(recordTables[kind], query, 0, mostSuggestions - found.length))
  }
  return found
}

function isNameOf(me: Me, kind: RecordKind, id: string, text: string) {
  const document = seenRecord(me, kind, id)
  return !!document && foldedName(document, recordKinds[kind].nameField) === fold(text.trim())
}

/** Every letter that somebody types is compared with all names, so they are folded once. */
const foldedNames = new WeakMap<Document, string>()

function foldedName(document: Document, field: string): string {
  const known = foldedNames.get(document)
  if (known !== undefined) return known
  const name = fold(String(valueAt(document, field) ?? '').trim())
  foldedNames.set(document, name)
  return name
}
