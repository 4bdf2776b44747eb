/*
 * Shows one company by handing companyCard to the shared RecordPage.
 */
import { RecordPage } from 'client/record/card/RecordPage'
import { companyCard } from './card'

export const Company = () => <RecordPage spec={companyCard} />
