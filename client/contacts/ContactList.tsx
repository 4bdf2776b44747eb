import { RecordListPage } from 'client/record/RecordListPage'
import { useEffect } from 'react'
import { contactListSpec } from './kind'

export function ContactList() {
  // Most people open a contact next: the first click finds its page here.
  useEffect(() => void import('./Contact'), [])
  return <RecordListPage spec={contactListSpec} />
}
