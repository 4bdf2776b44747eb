/*
 * Sets down for each kind of record how it is searched and shown: its form, its title, the
 * collection its rows are read from and the lines under the name on a card. PageSearch builds its
 * filter from the form, while Results reads the rows and draws the lines. A line may be false or
 * empty, and Results then leaves it out.
 */
import { companySearch } from 'client/companies/search'
import { contactSearch } from 'client/contacts/search'
import { dealSearch } from 'client/deals/search'
import { centsText, numberText } from 'client/platform/numbers'
import { language, type TextKey, t } from 'client/platform/texts'
import { productSearch } from 'client/products/search'
import { type AnyRow, sharedCell } from 'client/record/list/cells'
import { currencyName } from 'client/record/names'
import type { SearchForm } from 'client/record/search/controls'
import { displayBirthday } from 'model/platform/dates'
import type { FoundProduct } from 'model/search/searchMethods'
import type { ReactNode } from 'react'
import type { z } from 'zod'

export interface Searched {
  form: SearchForm
  /** Stands in the choice of kinds, and over its cards. */
  title: TextKey
  collection: string
  lines(card: AnyRow): ReactNode[]
}

const reach = (card: AnyRow) => [
  displayBirthday(card.createdAt, language.current),
  sharedCell('emails')(card),
  sharedCell('phones')(card),
]

function productLines(card: AnyRow) {
  // The cast only gives types; nothing is checked at run time.
  const { type, count, price, sale_price, currency } = card as z.infer<typeof FoundProduct>
  // A missing amount counts as 0, and without a positive amount the result is false, which drops
  // the whole line.
  const money = (amount = 0) => amount > 0 && `${centsText(amount)} ${currencyName(currency)}`
  // Type 0 means a service, so it is compared with undefined and not tested for truth. A count of
  // 0 gives no line.
  return [
    [t('product.group'), type !== undefined && t(type === 0 ? 'product.service' : 'product.item')],
    [t('product.count'), !!count && numberText(count)],
    [t('product.qiymet'), money(price)],
    [t('product.satis_qiymeti'), money(sale_price)],
  ].map(([name, value]) => !!value && `${name}: ${value}`)
}

/** The kinds of record that the search page finds, one at a time. */
export const searched = {
  contact: { form: contactSearch, title: 'search.elaqeler', collection: 'contact_data', lines: reach },
  company: { form: companySearch, title: 'search.sirketler', collection: 'companies_data', lines: reach },
  deal: { form: dealSearch, title: 'search.sozlesmeler', collection: 'leads_data', lines: reach },
  product: { form: productSearch, title: 'search.products', collection: 'product_datas', lines: productLines },
} satisfies Record<string, Searched>
export type SearchedKind = keyof typeof searched
