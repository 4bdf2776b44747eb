import { answers, feeds } from 'backend/platform/answers'
import { ClientCompanies, Contacts, OwnCompanyCategories } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { commonCells, countOf, pageOf, type RecordList } from 'backend/record/lists'
import { employ, madeBy, store } from 'backend/record/newRecords'
import { suggestions } from 'backend/record/pickers'
import { removeRecord, removeRecords } from 'backend/record/removal'
import { hinted, ownersOfAddress, ownersOfNumber } from 'backend/record/similar'
import { visiblePart } from 'model/accounts/rights'
import { CompanyRecord } from 'model/companies/companies'
import { type CompanyRow, companyMethods, companyPublications, SimilarCompanyRow } from 'model/companies/companyMethods'
import { clean, partOf } from 'model/platform/schema'

export const companyList: RecordList<'company', CompanyRow> = {
  kind: 'company',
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
