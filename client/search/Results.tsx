import { companySearch } from 'client/companies/search'
import { contactSearch } from 'client/contacts/search'
import { dealSearch } from 'client/deals/search'
import { useAnswer } from 'client/platform/answer'
import { call, useSubscription } from 'client/platform/connection'
import { centsText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { language, type TextKey, t } from 'client/platform/texts'
import { productSearch } from 'client/products/search'
import { type AnyRow, nameCell, sharedCell } from 'client/record/list/cells'
import { currencyName } from 'client/record/names'
import type { SearchForm } from 'client/record/search/controls'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { mostFound, searchPaginationLimit } from 'model/platform/codes'
import { displayBirthday } from 'model/platform/dates'
import type { SearchCriteria } from 'model/record/criteria'
import { pageCount } from 'model/record/listTables'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import type { FoundProduct } from 'model/search/searchMethods'
import type { ReactNode } from 'react'
import type { z } from 'zod'
import type { PageSearch } from './pageSearch'
import styles from './SearchPage.module.css'

interface Searched {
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

/** The kinds of record that the search page finds, one at a time. */
export const searched = {
  contact: { form: contactSearch, title: 'search.elaqeler', collection: 'contact_data', lines: reach },
  company: { form: companySearch, title: 'search.sirketler', collection: 'companies_data', lines: reach },
  deal: { form: dealSearch, title: 'search.sozlesmeler', collection: 'leads_data', lines: reach },
  product: { form: productSearch, title: 'search.products', collection: 'product_datas', lines: productLines },
} satisfies Record<string, Searched>
export type SearchedKind = keyof typeof searched

function productLines(card: AnyRow) {
  const { type, count, price, sale_price, currency } = card as z.infer<typeof FoundProduct>
  const money = (amount = 0) => amount > 0 && `${centsText(amount)} ${currencyName(currency)}`
  return [
    [t('product.group'), type !== undefined && t(type === 0 ? 'product.service' : 'product.item')],
    [t('product.count'), !!count && numberText(count)],
    [t('product.qiymet'), money(price)],
    [t('product.satis_qiymeti'), money(sale_price)],
  ].map(([name, value]) => !!value && `${name}: ${value}`)
}

interface ResultsProps {
  kind: SearchedKind
  criteria: SearchCriteria<SearchedKind>
  search: PageSearch
}

/** What was found, as cards. Each page adds ten more. */
export const Results = observer(function Results({ kind, criteria, search }: ResultsProps) {
  const { title, collection, lines }: Searched = searched[kind]
  const { customFields: type, path } = recordKinds[kind]
  const { page, total, isWaiting } = search
  const countFor = (each: SearchedKind) => (each === kind ? page : 1) * searchPaginationLimit
  const counts = [countFor('contact'), countFor('company'), countFor('deal')] as const

  const found = useSubscription('searchMainDatas', criteria, type, ...counts, countFor('product'))
  if (found.ready) search.cards = found.documents<AnyRow>(collection)
  const { cards } = search
  useAnswer(
    () => call('searchMainDatasCount', criteria, type, ...counts),
    total => search.count(total),
    [criteria, page, found.moves],
  )

  if (!cards) return <SkeletonRows />
  const pages = pageCount(Math.min(total ?? 0, mostFound), searchPaginationLimit)
  return (
    <section className={styles.found} aria-busy={isWaiting || found.isChanging}>
      {cards.length > 0 ? (
        <>
          <h2 className={styles.title}>
            {t(title)}
            {total !== undefined && <span className={styles.total}>{numberText(total)}</span>}
          </h2>
          <ul className={styles.cards}>
            {cards.map(card => (
              <li key={card._id} className={styles.card}>
                {nameCell(path + card._id, nameOf(kind, card))}
                {lines(card).map((line, index) => !!line && <div key={index}>{line}</div>)}
              </li>
            ))}
          </ul>
          {pages > 1 && <Pager page={page} pages={pages} onTurn={page => search.turnTo(page)} />}
        </>
      ) : (
        <EmptyState text={found.error ? reasonOf(found.error) : t('melumat_yoxdur')} />
      )}
    </section>
  )
})
