/*
 * Lists the deals of a customer, grouped into open, won and lost. The headings count `card.deals`,
 * while the rows come from a subscription whose limit grows with the page, so a heading can name
 * more deals than stand below it. A separate call fetches the total, from which the pager gets its
 * number of pages.
 */
import { useAnswer } from 'client/platform/answer'
import { call, useStillRows, useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { canSee } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import type { OpenCard, OpenedCustomer } from 'client/record/card/cardSpec'
import { pipelineName, stageOf } from 'client/record/pipelines'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { DealLine } from 'model/deals/dealMethods'
import { profilePagination } from 'model/platform/codes'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link } from 'react-router'
import styles from './DealsTab.module.css'
import { budgetText } from './StagedPanel'

/**
 * Null stands for a deal that is still open, true for won and false for lost. The groups are drawn
 * in this order.
 */
const groups: [status: boolean | null, text: TextKey][] = [
  [null, 'contact.aciq'],
  [true, 'contact.ugurla_bitmis'],
  [false, 'contact.ugursuz_bitmis'],
]

export interface DealsTabProps {
  card: OpenCard<OpenedCustomer>
  list: 'connectedLeadsContact' | 'connectedLeadsCompany'
  count: 'getContactLeadCount' | 'getCompanyLeadCount'
}

/** All deals of a customer by their state. Each page shows so many more. */
export const DealsTab = observer(function DealsTab({ card, list, count }: DealsTabProps) {
  const { record, deals } = card
  const { leadLimit } = profilePagination
  const [page, setPage] = useState(1)
  const [total, setTotal] = useState(0)
  // The limit covers all pages up to this one: if `leadLimit` were 10, page 3 would ask for 30
  // rows and not for the third ten alone.
  const { docs, ready, moves, keepStill } = useSubscription(list, record._id, page * leadLimit)
  useStillRows(keepStill)
  // The page and `moves` are what the count depends on. Until the first answer the total is 0,
  // which gives 0 pages and so no pager.
  useAnswer(() => call(count, record._id), setTotal, [page, moves])
  const pages = Math.ceil(total / leadLimit)

  if (!ready) return <SkeletonRows count={4} />
  if (docs.length === 0) return <EmptyState text={t('sozlesme_yoxdur')} />
  return (
    <>
      {groups.map(([wanted, text]) => {
        // A missing status has to become null here, since undefined would match none of the three
        // groups and the deal would vanish from the list.
        const isMeant = ({ status = null }: DealLine) => status === wanted
        const ofAll = deals.filter(isMeant).length
        return (
          ofAll > 0 && (
            <section key={text}>
              <h3 className={styles.group}>{`${t(text)} – ${ofAll}`}</h3>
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

const DealRow = observer(function DealRow({ deal }: { deal: DealLine }) {
  // A part that the person may not see is false, and a stage that is not found gives undefined.
  // The filter below drops both, so no dash is left without a neighbour.
  const place = [
    canSee('deals', 'pipe') && pipelineName('deal', deal.pipe),
    canSee('deals', 'line') && stageOf('deal', deal.line)?.name,
  ]
  return (
    <li>
      <Link to={recordKinds.deal.path + deal._id} className={styles.deal}>
        <span className={styles.name}>{deal.leadname}</span>
        <span className={styles.place}>{place.filter(Boolean).join(' – ')}</span>
        <span className={styles.budget}>{budgetText('deal', deal, centsText)}</span>
      </Link>
    </li>
  )
})
