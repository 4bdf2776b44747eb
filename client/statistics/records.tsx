/*
 * Makes the functions that tabs use as `records`, each drawing the counted records in an existing
 * list cut down to some columns. `listed` takes list and columns first and the counted question
 * later; its key is the kind of the list, so React starts afresh when a tab turns to another kind.
 */
import { companyList } from 'client/companies/list'
import { contactList } from 'client/contacts/list'
import { dealList } from 'client/deals/list'
import { productList } from 'client/products/list'
import { type Counted, CountedRecords } from 'client/record/figures/CountedRecords'
import type { AnyRow } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'

/** In these columns of the list that the person has arranged. */
const listed =
  <Row extends AnyRow>(list: ListSpec<Row>, ...columns: string[]) =>
  (counted: Counted) => <CountedRecords key={list.kind} {...counted} list={list} only={columns} />

const ofCustomers = ['responsibleUser', 'contactSource', 'contactCategory']

export const contactRecords = listed(contactList, 'contactname', 'company', ...ofCustomers)
export const companyRecords = listed(companyList, 'companyname', 'contacts', ...ofCustomers)
/**
 * Common to both tables of deals, which differ in one column: `createdAtDate` for one, `endDay`
 * for the other.
 */
const ofDeals = ['leadname', 'status', 'company', 'contacts', 'budget', 'line', 'responsibleUser', 'fail_reason']
export const dealRecords = listed(dealList, ...ofDeals, 'createdAtDate', 'contactSource')
/** They are counted by the day on which they were won or lost. */
export const closedDealRecords = listed(dealList, ...ofDeals, 'endDay', 'contactSource')
export const productRecords = listed(productList, 'name', 'type', 'category', 'stores', 'createdAt')
