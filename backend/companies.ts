/*
 * Builds the company rows, answers and feeds for the person in `me`. A new company passes from the
 * typed form through `visiblePart`, `prepareReachable` and `clean` into the store, and its
 * contacts are linked only after that. Listing and removal are left to shared helpers, which are
 * told the kind `'company'`. Rows of possible duplicates are cut down to what the person's rights
 * let through.
 */
import { CompanyRecord } from 'model/companies'
import { type CompanyRow, companyMethods, companyPublications, SimilarCompanyRow } from 'model/companyMethods'
import { visiblePart } from 'model/rights'
import { clean, partOf } from 'model/schema'
import { answers, feeds } from './answers'
import { ClientCompanies, Contacts, OwnCompanyCategories } from './kinds'
import { commonCells, countOf, pageOf, type RecordList } from './lists'
import type { Me } from './me'
import { employ, madeBy, store } from './newRecords'
import { suggestions } from './pickers'
import { prepareReachable } from './reachable'
import { removeRecord, removeRecords } from './removal'
import { hinted, ownersOfAddress, ownersOfNumber } from './similar'

export const companyList: RecordList<'company', CompanyRow> = {
  kind: 'company',
  // A contact whose name can't be looked up drops out of the list, because `?? []` makes `flatMap`
  // add nothing. A company without `contacts` keeps the cell undefined.
  row(company, names) {
    const { companyname, voen, phones, emails, social, web_site, contacts } = company
    return {
      ...commonCells(company, names),
      ...{ companyname, voen, phones, emails, social, web_site },
      contactCategory: names.category(OwnCompanyCategories, company.contactCategory),
      contacts: contacts?.flatMap(id => names.of(Contacts, id)?.contactname ?? []),
    }
  },
}

/** Companies that may be the one being typed, with what the person may see of them. */
const similar = (me: Me, companies: CompanyRecord[]) =>
  companies.map(company => partOf(SimilarCompanyRow, visiblePart(me.rights, 'companies', company)))

export const companyAnswers = answers(companyMethods, {
  // `contacts` is split off, so the stored company is built without it. Contacts that already
  // point at this id are released before the chosen ones are employed; in the other order the
  // release would undo the choice. The right to see contacts is asked inside the loop, so an empty
  // choice doesn't need it.
  addCompanies(me, { contacts, ...typed }) {
    me.needs('companies', 'add')
    const { customFields } = visiblePart(me.rights, 'companies', typed)
    store(me, ClientCompanies, clean(CompanyRecord, prepareReachable(madeBy(me, { ...typed, customFields }))))
    for (const { _id } of me.lookUp(Contacts, 'company', typed._id)) employ(me, _id, null)
    for (const id of contacts) employ(me.needs('contacts', 'show'), id, typed._id)
    return true
  },
  checkCompanyNumber: (me, typed) => ownersOfNumber(me, 'company', typed).map(({ _id }) => _id),
  checkCompanyEmail: (me, typed) => ownersOfAddress(me, 'company', typed).map(({ _id }) => _id),
  getSearchCompaniesCount: (me, search) => countOf(me, 'company', search),
  removeCompany: (me, id) => removeRecord(me, 'company', id),
  removeCompanies: (me, ids) => removeRecords(me, 'company', ids),
})

export const companyFeeds = feeds(companyPublications, {
  getCompanies: (me, ...page) => ({ organization: pageOf(me, companyList, ...page) }),
  existCompanyName: (me, typed) => ({
    companies_dublicate: similar(me, suggestions(me, 'company', typed)),
  }),
  subscribeExistCompanyName: (me, ids) => ({ organization: similar(me, hinted(me, 'company', ids)) }),
})
