import { RecordListPage } from 'client/record/RecordListPage'
import { companyListSpec } from './kind'

export const CompanyList = () => <RecordListPage spec={companyListSpec} />
