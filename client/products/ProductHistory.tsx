/*
 * Shows the stock movements of one product page by page, as a table or as short items on a phone.
 * Two subscriptions feed it: one brings the movements of the current page, the other the product
 * itself, for the title and for the question whether it has variants. Turning a page changes the
 * state that the first subscription takes as an argument, which brings the new rows.
 */
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { language, t, textOf } from 'client/platform/texts'
import { plainLink, textCell } from 'client/record/list/cells'
import { type ListColumn, ListTable } from 'client/record/list/ListTable'
import { PageSteps } from 'client/record/list/PageSteps'
import { AppNotFound } from 'client/ui/AppNotFound'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { getReadableDateTime } from 'model/platform/dates'
import { shownPage } from 'model/platform/pages'
import type { MovementRow } from 'model/products/productMethods'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link, useParams } from 'react-router'

/**
 * Goes to both the subscription and shownPage, which must agree on it for the rows and the
 * next-page step to come out right.
 */
const Product_History_Limit = 15

/**
 * Only gains get a sign added: an adjustment of 5 gets a plus in front, while 0 and -3 stay as
 * numberText writes them.
 */
const changeOf = ({ count }: MovementRow) => `${count.adjustment > 0 ? '+' : ''}${numberText(count.adjustment)}`
const momentOf = ({ createdAt }: MovementRow) => getReadableDateTime(createdAt, language.ofDates)
/**
 * The text key is put together from the action, so each action needs a text whose key begins with
 * product.
 */
const actionOf = ({ action }: MovementRow) => textOf(`product${action}`)

/** Every change of a product's stock, the newest first. */
export const ProductHistory = observer(function ProductHistory() {
  const { id = '' } = useParams()
  const [page, setPage] = useState(1)
  // Created once and never replaced, so the table gets the same object at every render. The page
  // that is subscribed to is the separate state above.
  const [place] = useState(() => ({ page: 1, scrollTop: 0 }))
  const movements = useSubscription('productHistory', page, Product_History_Limit, id)
  const { ready, isChanging, error, keepStill } = movements
  const { rows: docs, hasNext } = shownPage(movements.docs, Product_History_Limit)
  const product = useSubscription('thisProduct', id)
  // The defaults stand in until the product has arrived; up to then the title has no name and the
  // variant column is missing.
  const [{ name, multiVariant } = { name: '', multiVariant: false }] = product.docs
  // Waits for ready, or each visit would begin with the not-found page. The return stands below
  // all hooks, because React needs them called in the same order at every render.
  if (product.ready && !name) return <AppNotFound />

  // The width is optional here because the table call below fills in 160. A column's own width is
  // spread after it and wins, so before, after and adjustment keep their 100.
  const columns: (Omit<ListColumn<MovementRow>, 'width'> & { width?: number })[] = [
    { key: 'createdAt', title: t('contact.createdAt'), cell: row => textCell(momentOf(row)) },
    ...(multiVariant
      ? [{ key: 'variant', title: t('variant'), cell: (row: MovementRow) => textCell(row.variantName) }]
      : []),
    { key: 'store', title: t('oneStore'), cell: row => textCell(row.storeName) },
    { key: 'action', title: t('action'), cell: row => textCell(actionOf(row)) },
    {
      key: 'reference',
      title: t('reference'),
      // A movement without a deal leaves the cell empty.
      cell: ({ deal }) => deal && plainLink(recordKinds.deal.path + deal._id, deal.name),
    },
    ...(['before', 'after'] as const).map(moment => ({
      key: moment,
      title: t(moment),
      width: 100,
      isAmount: true,
      // The moment is both the column key and the name of the count to read, so one function
      // serves both columns.
      cell: ({ count }: MovementRow) => textCell(numberText(count[moment])),
    })),
    { key: 'adjustment', title: t('adjustment'), width: 100, isAmount: true, cell: row => textCell(changeOf(row)) },
  ]
  // On a phone, the variant and the store are dropped from the line when they are empty, so no
  // separator is left without text around it.
  return (
    <Page
      form="table"
      tab={t('productHistory')}
      title={
        <>
          {t('productHistory')}: <Link to={recordKinds.product.path + id}>{name}</Link>
        </>
      }
      foot={<PageSteps page={page} hasNext={hasNext} onTurn={setPage} />}
    >
      <ListTable
        columns={columns.map(column => ({ width: 160, ...column }))}
        rows={{ docs, ready, isChanging, error, keepStill }}
        search={place}
        phoneItem={row => ({
          title: `${changeOf(row)} · ${actionOf(row)}`,
          path: row.deal && recordKinds.deal.path + row.deal._id,
          about: [momentOf(row), row.variantName, row.storeName].filter(Boolean).join(' · '),
        })}
        empty={<EmptyState text={t('noEntries')} />}
      />
    </Page>
  )
})
