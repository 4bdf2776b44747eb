/*
 * Fills the tables that all companies share, such as languages, currencies and tax types, from the
 * lists in the code. It adds only what is missing, so it can run again whenever a company is
 * founded.
 */
import {
  ContactCategories,
  Countries,
  Currencies,
  CustomerTypes,
  Industries,
  type Kind,
  Languages,
  LegalTypes,
  TaxTypes,
} from 'backend/platform/kinds'
import * as lists from 'backend/platform/sharedLists'
import type { Store } from 'backend/platform/store'
import type { Document } from 'live/selector'

/** Whoever founds a company sees to it that there is what all of them choose from. */
export function addSharedLists(store: Store) {
  function add<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]) {
    const table = store.table(kind, '')
    // An entry whose id is there already stays as it is, even if the list says something else by
    // now.
    for (const document of documents) if (!table.get(document._id)) store.database.put(table, document)
  }
  add(Languages, lists.languages)
  add(Currencies, lists.currencies)
  add(Countries, lists.countries())
  add(Industries, lists.industries)
  add(ContactCategories, lists.contactCategories)
  add(LegalTypes, lists.legalTypes)
  add(TaxTypes, lists.taxTypes)
  add(CustomerTypes, lists.customerTypes)
}
