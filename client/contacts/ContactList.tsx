import { RecordListPage } from 'client/record/RecordListPage'
import { contactListSpec } from './kind'

export const ContactList = () => <RecordListPage spec={contactListSpec} />
