/*
 * Shows the companies by handing companyList to the shared RecordListPage.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { companyList } from './list'

export const CompanyList = () => <RecordListPage spec={companyList} />
