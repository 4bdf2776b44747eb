/*
 * Shows one contact by handing contactCard to the shared RecordPage.
 */
import { RecordPage } from 'client/record/card/RecordPage'
import { contactCard } from './card'

export const Contact = () => <RecordPage spec={contactCard} />
