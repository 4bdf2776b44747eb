import { RecordListPage } from 'client/record/RecordListPage'
import { useEffect } from 'react'
import { companyListSpec } from './kind'

export function CompanyList() {
  // Most people open a company next: the first click finds its page here.
  useEffect(() => void import('./Company'), [])
  return <RecordListPage spec={companyListSpec} />
}
