/*
 * Lists the deals of a customer in three groups and loads more of them page by page. Three sources
 * work together: the subscription brings the rows, `card.deals` gives the number in each heading,
 * and a method call gives the total from which the pages are reckoned. Turning the page raises the
 * limit of the subscription, and rows that arrive make the total be asked for again.
 */
import { call, connection, useSubscription } from 'client/platform/connection'
import { canSee } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { DealLine } from 'model/cardMethods'
import { profilePagination } from 'model/codes'
import { recordKinds } from 'model/recordKinds'
import { useEffect, useState } from 'react'
import { Link } from 'react-router'
import styles from './DealsTab.module.css'
import type { OpenCard } from './openCard'
import { budgetText } from './StagedPanel'
import { pipelineName, stageOf } from './stages'

/**
 * Their order here is their order on the page. A group without deals is left out, heading and all.
 */
const groups: [status: boolean | null, text: TextKey][] = [
  [null, 'contact.aciq'],
  [true, 'contact.ugurla_bitmis'],
  [false, 'contact.ugursuz_bitmis'],
]

/** All deals of a customer by their state. Each page shows so many more. */
export const DealsTab = observer(function DealsTab({ card }: { card: OpenCard }) {
  const { facts, record, deals } = card
  const [page, setPage] = useState(1)
  const { leadLimit } = profilePagination
  // The cast is for the types only: at run time the name is whichever one `facts` holds.
  const name = facts.publications.deals as 'connectedLeadsContact'
  // The limit grows with the page: if `leadLimit` were 10, page 3 would ask for 30 rows, not for
  // 10.
  const { docs, ready } = useSubscription(name, record._id, page * leadLimit)
  // Rounded up, so 25 deals at 10 a page make 3 pages. A count of 0 makes 0 pages and no pager.
  const pages = Math.ceil(useDealCount(card, docs) / leadLimit)

  if (!ready) return <SkeletonRows count={4} />
  if (docs.length === 0) return <EmptyState text={t('sozlesme_yoxdur')} />
  // The page given to the pager is held to the number of pages: if deals go away while page 3 is
  // open and 2 are left, it shows 2.
  return (
    <>
      {groups.map(([wanted, text]) => {
        // The default turns a missing status into `null`, so such a deal falls into the first
        // group like one whose status is `null`.
        const isMeant = ({ status = null }: DealLine) => status === wanted
        // Counted from the card's deals and not from the loaded rows, so a heading can say 12
        // while fewer are listed below it.
        const count = deals.filter(isMeant).length
        return (
          count > 0 && (
            <section key={text}>
              <h3 className={styles.group}>{`${t(text)} – ${count}`}</h3>
              <ul>
                {docs.filter(isMeant).map(deal => (
                  <DealRow key={deal._id} deal={deal} />
                ))}
              </ul>
            </section>
          )
        )
      })}
      {pages > 1 && (
        <div className={`table-pagination_profile_lead ${styles.pages}`}>
          <Pager page={Math.min(page, pages)} pages={pages} onTurn={setPage} />
        </div>
      )}
    </>
  )
})

/** Asked again whenever the list changes. Nothing while it is not known: then there are no pages. */
function useDealCount({ facts, record }: OpenCard, docs: DealLine[]): number {
  const [count, setCount] = useState(0)
  // One text instead of an array, because effects compare by identity: a new array would start the
  // effect on every render, the same ids joined do not.
  const ids = docs.map(({ _id }) => _id).join()
  const { connected } = connection
  useEffect(() => {
    let isLatest = connected
    if (connected)
      call(facts.methods.countDeals, record._id).then(
        count => isLatest && setCount(count),
        () => isLatest && setCount(0),
      )
    // Runs before the next request and on leaving, so a late answer to an older request cannot
    // overwrite a newer count.
    return () => {
      isLatest = false
    }
  }, [ids, connected])
  return count
}

const DealRow = observer(function DealRow({ deal }: { deal: DealLine }) {
  // A part that may not be seen is `false` and an unknown stage is `undefined`. Both are filtered
  // out before joining, so no dash is left hanging.
  const place = [
    canSee('deals', 'pipe') && pipelineName('deal', deal.pipe),
    canSee('deals', 'line') && stageOf('deal', deal.line)?.name,
  ]
  return (
    <li>
      <Link to={recordKinds.deal.path + deal._id} className={styles.deal}>
        <span className={styles.name}>{deal.leadname}</span>
        <span className={styles.place}>{place.filter(Boolean).join(' – ')}</span>
        <span className={styles.budget}>{budgetText('deal', deal)}</span>
      </Link>
    </li>
  )
})
