import { RecordListPage } from 'client/record/RecordListPage'
import { companyList } from './list'

export const CompanyList = () => <RecordListPage spec={companyList} />
