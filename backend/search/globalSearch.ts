/*
 * Answers the search page with one page of cards and with the number of all matches. Both read the
 * typed criteria through readSearch for the same kind of record, so that list and count agree.
 * Each card is built from the stored record and then cut to what the person may see.
 */
import { answers, feeds } from 'backend/platform/answers'
import { recordTables } from 'backend/platform/recordTables'
import { countOf } from 'backend/record/lists'
import { readSearch, searchTest } from 'backend/record/search'
import type { Document } from 'live/selector'
import { visiblePart } from 'model/accounts/rights'
import { partOf } from 'model/platform/schema'
import type { ProductRecord } from 'model/products/products'
import { stockOf, totalOf } from 'model/products/stock'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import {
  FoundCompany,
  FoundContact,
  FoundDeal,
  FoundProduct,
  type SearchType,
  searchMethods,
  searchPublications,
} from 'model/search/searchMethods'

/** What the search page calls the kinds of record. */
const searched = {
  contact: 'contact',
  companies: 'company',
  leads: 'deal',
  product: 'product',
} as const satisfies Record<SearchType, RecordKind>

export const searchAnswers = answers(searchMethods, {
  searchMainDatasCount: (me, typed, type) =>
    countOf(me.needs('search', 'show'), searched[type], readSearch(searched[type], typed)),
})

/**
 * Every answer has all four lists, and the one searched for replaces its empty one. These arrays
 * are shared between answers, so they must not be written to.
 */
const nothing = { contact_data: [], companies_data: [], leads_data: [], product_datas: [] }

export const searchFeeds = feeds(searchPublications, {
  searchMainDatas(me, typed, type, contacts, companies, deals, products) {
    /** The newest that fit, each as its card shows it to this person. */
    function cards<Card extends object>(count: number, cardOf: (record: Document) => Card): Card[] {
      const kind = searched[type]
      const { module } = recordKinds[kind]
      // Two rights are asked for, the search page and the module of the records; the rights then
      // decide which fields of a card remain.
      const { rights } = me.needs('search', 'show').needs(module, 'show')
      const query = { sort: { createdAt: -1 }, only: searchTest(me, kind, readSearch(kind, typed)) } as const
      // Only the found page is turned into cards, at most count of them, starting from the newest.
      return me
        .page<Document>(recordTables[kind], query, 0, count)
        .map(found => visiblePart(rights, module, cardOf(found)))
    }
    // The type picks the limit as well: of the four counts passed in, only one is used.
    switch (type) {
      case 'contact':
        return { ...nothing, contact_data: cards(contacts, contact => partOf(FoundContact, contact)) }
      case 'companies':
        return { ...nothing, companies_data: cards(companies, company => partOf(FoundCompany, company)) }
      case 'leads':
        return { ...nothing, leads_data: cards(deals, deal => partOf(FoundDeal, deal)) }
      case 'product':
        return { ...nothing, product_datas: cards(products, productCard) }
    }
  },
})

/**
 * The count is laid over the record before partOf picks the card's fields, so the card shows the
 * total worked out from the stock.
 */
const productCard = (product: Document) =>
  partOf(FoundProduct, { ...product, count: totalOf(stockOf(product as ProductRecord)) })
