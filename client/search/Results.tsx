/*
 * Subscribes to the records that match the criteria, keeps the found cards in the PageSearch and
 * draws them with a total and a pager. The subscription brings the rows, while a separate call
 * counts all matches and hands the number to search.count. Since the cards live in the PageSearch
 * and not here, they are still there when the person steps back to the page.
 */
import { useAnswer } from 'client/platform/answer'
import { call, useStillRows, useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { type AnyRow, nameCell } from 'client/record/list/cells'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { mostFound, searchPaginationLimit } from 'model/platform/codes'
import type { SearchCriteria } from 'model/record/criteria'
import { pageCount } from 'model/record/listTables'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import type { PageSearch } from './pageSearch'
import styles from './SearchPage.module.css'
import { type Searched, type SearchedKind, searched } from './searchedKinds'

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
  // With a limit of ten, page 3 of contacts asks for 30 contacts and for 10 of each other kind.
  const countFor = (each: SearchedKind) => (each === kind ? page : 1) * searchPaginationLimit
  const counts = [countFor('contact'), countFor('company'), countFor('deal')] as const

  const found = useSubscription('searchMainDatas', criteria, type, ...counts, countFor('product'))
  useStillRows(found.keepStill)
  // While a new page or search loads, the earlier cards stay on screen. Writing during render is
  // possible because PageSearch keeps cards out of what MobX observes.
  if (found.ready) search.cards = found.documents<AnyRow>(collection)
  const { cards } = search
  // Counts again when the criteria, the page or found.moves change.
  useAnswer(
    () => call('searchMainDatasCount', criteria, type, ...counts),
    total => search.count(total),
    [criteria, page, found.moves],
  )

  if (!cards) return <SkeletonRows />
  // An unknown total counts as 0, and a total above mostFound gives no more pages than mostFound
  // itself.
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
