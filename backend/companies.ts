import type { CompanyRecord } from 'model/companies'
import { type CompanyRow, companyMethods, companyPublications } from 'model/companyMethods'
import { answers, feeds } from './answers'
import { ClientCompanies, Contacts, OwnCompanyCategories } from './kinds'
import { commonCells, countOf, pageOf, type RecordList } from './lists'
import { removeRecord, removeRecords } from './removal'

const companyList: RecordList<CompanyRecord, CompanyRow> = {
  record: 'company',
  kind: ClientCompanies,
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

export const companyAnswers = answers(companyMethods, {
  getSearchCompaniesCount: (me, search) => countOf(me, companyList, search),
  removeCompany: (me, id) => removeRecord(me, 'company', id),
  removeCompanies: (me, ids) => removeRecords(me, 'company', ids),
})

export const companyFeeds = feeds(companyPublications, {
  getCompanies: (me, ...page) => ({ organization: pageOf(me, companyList, ...page) }),
})
