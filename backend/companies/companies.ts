/*
 * Joins all that can be asked about companies: the list, its export, adding, removing, the search
 * for duplicates, and the answers and feeds of the single card. Each request comes with `me`,
 * whose rights decide which fields reach a row. One row builder, `companyList`, serves both the
 * paged feed and the export, so a change to it shows in both. Adding stores the company first and
 * links its contacts afterwards, as far as `store` has taken them.
 */
import { employerOf } from 'backend/contacts/contacts'
import { Contacts } from 'backend/contacts/kinds'
import { answers, feeds } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { exportOf } from 'backend/record/exports'
import { tellStored } from 'backend/record/happened'
import { OwnCompanyCategories } from 'backend/record/kinds'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { employ, madeBy, store } from 'backend/record/newRecords'
import { isNameOf, namesakes, suggestions } from 'backend/record/pickers'
import { removeRecord, removeRecords } from 'backend/record/removal'
import { commonCells } from 'backend/record/rows'
import { hinted, ownersOfAddress, ownersOfNumber } from 'backend/record/similar'
import { visiblePart } from 'model/accounts/rights'
import { CompanyRecord, type NewCompanyRecord } from 'model/companies/companies'
import {
  CompanyNameRow,
  type CompanyRow,
  companyMethods,
  companyPublications,
  SimilarCompanyRow,
} from 'model/companies/companyMethods'
import { companyFieldKeys } from 'model/companies/kind'
import { clean, partOf } from 'model/platform/schema'
import { companyCardAnswers, companyCardFeeds } from './card'
import { ClientCompanies } from './kinds'

const companyList: RecordList<'company', CompanyRow> = {
  kind: 'company',
  // Contacts without a name to show are skipped, so the cell may hold fewer names than the company
  // has contacts.
  row(company, names) {
    const { companyname, voen, phones, emails, social, web_site, contacts } = company
    return {
      ...commonCells(company, names),
      companyname,
      voen,
      phones,
      emails,
      social,
      web_site,
      contactCategory: names.category(OwnCompanyCategories, company.contactCategory),
      contacts: contacts?.flatMap(id => names.of(Contacts, id)?.contactname ?? []),
    }
  },
}

/** Companies that may be the one being typed, with what the person may see of them. */
const similar = (me: Me, companies: CompanyRecord[]) =>
  companies.map(company => partOf(SimilarCompanyRow, visiblePart(me.rights, 'companies', company)))

/** Like `addContact`, for a company. */
export function addCompany(me: Me, { contacts, ...typed }: NewCompanyRecord): true {
  me.needs('companies', 'add')
  // Only `customFields` is taken from the visible part; the other fields go on as they were typed.
  const { customFields } = visiblePart(me.rights, 'companies', typed)
  const company = clean(CompanyRecord, prepareReachable(madeBy(me, { ...typed, customFields })))
  // `contacts` is passed beside the company and not in it. The returned `taken` says whether the
  // links below are to be made, and `tellStored` gets it as well.
  const taken = store(me, ClientCompanies, company, { contacts })
  if (taken.has('contacts')) {
    // Contacts may already point at this id. They are released first, so that in the end the
    // choice of the form decides who belongs here.
    const staff = me.lookUp(Contacts, 'company', typed._id).map(({ _id }) => _id)
    // Has to come before `free` is worked out: somebody who pointed at this very company would
    // otherwise count as working elsewhere and be passed over.
    employ(me, staff, null)
    // Whoever works elsewhere moves only where somebody says so.
    const free = contacts.filter(contact => !me.needs('contacts', 'show').get(Contacts, contact)?.company)
    employ(me, free, typed._id)
  }
  // Told last, when the contacts are linked.
  return tellStored(me, 'company', company, taken)
}

export const companyAnswers = answers(companyMethods, {
  ...companyCardAnswers,
  addCompanies: addCompany,
  // Only the ids of the owners go out here, without any of their fields.
  checkCompanyNumber: (me, typed) => ownersOfNumber(me, 'company', typed).map(({ _id }) => _id),
  checkCompanyEmail: (me, typed) => ownersOfAddress(me, 'company', typed).map(({ _id }) => _id),
  getSearchCompaniesCount: (me, search) => countOf(me, 'company', search),
  removeCompany: (me, id) => removeRecord(me, 'company', id),
  removeCompanies: (me, ids) => removeRecords(me, 'company', ids),
  // `companyFieldKeys` goes along with the same list that the feed of pages uses.
  prepareExportDataCompany: (me, request) => exportOf(me, companyList, companyFieldKeys, request),
  checkCompanyIdandName: (me, id, name) => isNameOf(me, 'company', id, name),
})

export const companyFeeds = feeds(companyPublications, {
  ...companyCardFeeds,
  // The paging arguments are handed on to `pageOf` unchanged and in the same order.
  getCompanies: (me, ...page) => ({ organization: pageOf(me, companyList, ...page) }),
  existCompanyName: (me, typed) => ({
    companies_dublicate: similar(me, namesakes(me, 'company', typed)),
  }),
  subscribeExistCompanyName: (me, ids) => ({ organization: similar(me, hinted(me, 'company', ids)) }),
  // Puts the employer of the given contact first and leaves the rest in the order of the
  // suggestions: A, B, C with employer C becomes C, A, B. An employer that isn't among the
  // suggestions is not added. Without a contact, or with an employer that the person may not know,
  // `employer` is undefined and the order stays.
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
})
