/*
 * Serves the fields where somebody picks a contact, company, deal, project or product by typing
 * part of its name. The feeds pass the typed text to suggestions, which ranks and limits the
 * finds, and then cut each find to its row; the methods ask isNameOf whether an id and a name
 * belong together. Both ways compare folded names from one cache that all requests share.
 */
import { type Document, valueAt } from 'live/selector'
import type { CompanyRecord } from 'model/companies'
import type { ContactRecord } from 'model/contacts'
import { fold } from 'model/letters'
import {
  CompanyNameRow,
  ContactNameRow,
  DealNameRow,
  ProductNameRow,
  ProjectNameRow,
  pickerMethods,
  pickerPublications,
} from 'model/pickerMethods'
import { type RecordKind, recordKinds } from 'model/recordKinds'
import { isHidden, visiblePart } from 'model/rights'
import { partOf } from 'model/schema'
import { answers, feeds } from './answers'
import { ClientCompanies, Contacts, Deals, type Kind, Products, Projects } from './kinds'
import type { Me } from './me'

/** As many as a person looks through before typing one more letter. */
export const mostSuggestions = 20

export const pickerAnswers = answers(pickerMethods, {
  checkContactIdandName: (me, id, name) => isNameOf(me, 'contact', Contacts, id, name),
  checkCompanyIdandName: (me, id, name) => isNameOf(me, 'company', ClientCompanies, id, name),
  checkLeadIdandName: (me, id, name) => isNameOf(me, 'deal', Deals, id, name),
  checkProjectIdandName: (me, id, name) => isNameOf(me, 'project', Projects, id, name),
  checkProductIdandName: (me, id, name) => isNameOf(me, 'product', Products, id, name),
})

export const pickerFeeds = feeds(pickerPublications, {
  contactNamesOnly: (me, typed, companyId) => ({
    contact_names: suggestions(me, 'contact', Contacts, typed, {
      // Whoever may not see the company of a contact gets the list without this narrowing;
      // otherwise the result would tell him who works there.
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
    // Found through employerOf, so that the order of the list does not betray a company that is
    // hidden from the asker.
    const employer = contact && employerOf(me, contact)?._id
    const companies = suggestions(me, 'company', ClientCompanies, typed)
    // The employer moves to the front only if it is among the suggestions; it is not added.
    // Without an employer the first filter finds nothing and the order stays as it was.
    const inOrder = [
      ...companies.filter(({ _id }) => _id === employer),
      ...companies.filter(({ _id }) => _id !== employer),
    ]
    return {
      company_names: inOrder.map(company => partOf(CompanyNameRow, visiblePart(me.rights, 'companies', company))),
    }
  },
  leadNamesOnly: (me, typed) => ({
    lead_names: suggestions(me, 'deal', Deals, typed).map(deal => partOf(DealNameRow, deal)),
  }),
  projectNamesOnly: (me, typed) => ({
    project_names: suggestions(me, 'project', Projects, typed).map(project => partOf(ProjectNameRow, project)),
  }),
  productNamesOnly: (me, typed) => ({
    product_names: suggestions(me, 'product', Products, typed, {
      // A hidden barcode must not find its product either, or it could be guessed by typing. The
      // codes of the variants count like the product's own.
      codes: ({ barcode, variants = [] }) =>
        isHidden(me.rights, 'products', 'barcode') ? [] : [barcode, ...variants.map(variant => variant.barcode)],
    }).map(product => partOf(ProductNameRow, visiblePart(me.rights, 'products', product))),
  }),
})

function employerOf(me: Me, contact: ContactRecord) {
  const { company } = visiblePart(me.rights, 'contacts', contact)
  return company ? me.get(ClientCompanies, company) : undefined
}

/**
 * The first narrows and the second widens: a record found by its code must still pass only.
 */
interface Narrowing<Doc> {
  only?(document: Doc): boolean
  /** What else the record is found by, from its beginning. */
  codes?(document: Doc): string[]
}

/** Names that begin with the text, then those with such a word, as a surname is, then those that hold it anywhere. */
export function suggestions<Doc extends Document>(
  me: Me,
  kind: RecordKind,
  table: Kind<Doc>,
  typed: string,
  { only = () => true, codes = () => [] }: Narrowing<Doc> = {},
): Doc[] {
  const { module, nameField } = recordKinds[kind]
  const wanted = fold(typed.trim())
  // Every name begins with an empty text, so blanks would otherwise suggest the whole table.
  if (!wanted || !me.can(module, 'show')) return []
  // For "ali", "Ali Veli" gets 3, "Veli Ali" 2, "Vali" 1 and "Omar" 0. A code that begins with the
  // text counts as much as a name that does.
  const likeliness = (document: Doc) => {
    const name = foldedName(document, nameField)
    if (name.startsWith(wanted) || codes(document).some(code => fold(code).startsWith(wanted))) return 3
    if (!name.includes(wanted)) return 0
    return name.includes(` ${wanted}`) ? 2 : 1
  }
  const found: Doc[] = []
  // Each round takes a single rank, so no record comes twice, and sorts by name within it. Only
  // the places left are filled: 15 finds of rank 3 leave 5 for rank 2, and a full list skips the
  // later rounds.
  for (const wish of [3, 2, 1]) {
    const query = { sort: { [nameField]: 1 }, only: (each: Doc) => likeliness(each) === wish && only(each) } as const
    if (found.length < mostSuggestions) found.push(...me.page(table, query, 0, mostSuggestions - found.length))
  }
  return found
}

function isNameOf<Doc extends Document>(me: Me, kind: RecordKind, table: Kind<Doc>, id: string, text: string) {
  const { module, nameField } = recordKinds[kind]
  // A missing right and an unknown id both end in false, so the answer does not tell them apart.
  const document = me.can(module, 'show') ? me.get(table, id) : undefined
  return !!document && foldedName(document, nameField) === fold(text.trim())
}

/** Every letter that somebody types is compared with all names, so they are folded once. */
const foldedNames = new WeakMap<Document, string>()

/**
 * The cache knows the document object but not the field: the same object must be asked for the
 * same field each time, as nameField of its kind ensures. A name changed within the same object
 * would go unnoticed.
 */
function foldedName(document: Document, field: string): string {
  const known = foldedNames.get(document)
  // An empty name is a known one too, so the comparison is with undefined.
  if (known !== undefined) return known
  const name = fold(String(valueAt(document, field) ?? '').trim())
  foldedNames.set(document, name)
  return name
}
