/*
 * Shows the contacts by handing contactList to the shared RecordListPage.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { contactList } from './list'

export const ContactList = () => <RecordListPage spec={contactList} />
