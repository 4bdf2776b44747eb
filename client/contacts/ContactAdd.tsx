/*
 * Pairs the contact form with the company form for a company added alongside.
 */
import { companyForm } from 'client/companies/form'
import { AddRecordPage } from 'client/record/add/AddRecordPage'
import { contactForm } from './form'

export const ContactAdd = () => <AddRecordPage spec={contactForm} linked={companyForm} />
