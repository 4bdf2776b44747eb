/*
 * Ties the lists of contacts, companies, deals and products to the columns that their tables of
 * counted records name.
 */
import { companyList } from 'client/companies/list'
import { contactList } from 'client/contacts/list'
import { dealList } from 'client/deals/list'
import { productList } from 'client/products/list'
import { listed } from './CountedRecords'

const ofCustomers = ['responsibleUser', 'contactSource', 'contactCategory']

export const contactRecords = listed(contactList, 'contactname', 'company', ...ofCustomers)
export const companyRecords = listed(companyList, 'companyname', 'contacts', ...ofCustomers)
/**
 * Both arrays are spread into single arguments, six columns and then four, so `listed` gets ten
 * names after the list.
 */
export const dealRecords = listed(
  dealList,
  ...['leadname', 'status', 'company', 'contacts', 'budget', 'line'],
  ...['responsibleUser', 'fail_reason', 'createdAtDate', 'contactSource'],
)
export const productRecords = listed(productList, 'name', 'type', 'category', 'stores', 'createdAt')
