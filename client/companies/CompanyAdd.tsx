/*
 * Pairs the company form with the contact form for contacts added alongside.
 */
import { contactForm } from 'client/contacts/form'
import { AddRecordPage } from 'client/record/add/AddRecordPage'
import { companyForm } from './form'

export const CompanyAdd = () => <AddRecordPage spec={companyForm} linked={contactForm} />
