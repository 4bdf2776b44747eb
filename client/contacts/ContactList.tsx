import { RecordListPage } from 'client/record/RecordListPage'
import { contactList } from './list'

export const ContactList = () => <RecordListPage spec={contactList} />
