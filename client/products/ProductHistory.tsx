import { Button } from '@mantine/core'
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { t, textOf } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { EmptyState } from 'client/ui/EmptyState'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { displayTableDateTime } from 'model/platform/dates'
import type { MovementRow } from 'model/products/productMethods'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link, useParams } from 'react-router'
import styles from './ProductHistory.module.css'

const Product_History_Limit = 15

/** Every change of a product's stock, the newest first. */
export const ProductHistory = observer(function ProductHistory() {
  const { id = '' } = useParams()
  const [page, setPage] = useState(1)
  const { ready, error, docs, isChanging } = useSubscription('productHistory', page, Product_History_Limit, id)
  const product = useSubscription('thisProduct', id)
  const [{ name } = { name: '' }] = product.docs
  if (error || (product.ready && !name)) return <AppNotFound />

  const pager = (
    <>
      <Button
        variant="default"
        className="prevCalls"
        disabled={page === 1}
        leftSection={<IconChevronLeft size={16} stroke={1.75} />}
        onClick={() => setPage(page - 1)}
      >
        {t('table.previousPage')}
      </Button>
      <Button
        variant="default"
        className="nextCalls"
        disabled={docs.length <= Product_History_Limit}
        rightSection={<IconChevronRight size={16} stroke={1.75} />}
        onClick={() => setPage(page + 1)}
      >
        {t('table.nextPage')}
      </Button>
    </>
  )
  return (
    <Page
      form="table"
      tab={t('productHistory')}
      title={
        <>
          {t('productHistory')}: <Link to={recordKinds.product.path + id}>{name}</Link>
        </>
      }
      foot={pager}
    >
      {!ready && <Loading />}
      {ready && docs.length === 0 && <EmptyState text={t('table.emptyTable')} />}
      {ready && docs.length > 0 && (
        <div className={styles.scroll} data-dimmed={isChanging || undefined}>
          <Movements rows={docs.slice(0, Product_History_Limit)} />
        </div>
      )}
    </Page>
  )
})

const Movements = observer(function Movements({ rows }: { rows: MovementRow[] }) {
  const hasVariants = rows.some(({ variantName }) => variantName)
  return (
    <table className={styles.table}>
      <thead>
        <tr>
          <th>{t('contact.createdAt')}</th>
          {hasVariants && <th>{t('variant')}</th>}
          <th>{t('oneStore')}</th>
          <th>{t('action')}</th>
          <th>{t('reference')}</th>
          <th className={styles.number}>{t('before')}</th>
          <th className={styles.number}>{t('after')}</th>
          <th className={styles.number}>{t('adjustment')}</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ _id, createdAt, variantName, storeName, action, deal, count }) => (
          <tr key={_id}>
            <td>{displayTableDateTime(createdAt)}</td>
            {hasVariants && <td>{variantName}</td>}
            <td>{storeName}</td>
            <td>{textOf(`product${action}`)}</td>
            <td>{deal && <Link to={recordKinds.deal.path + deal._id}>{deal.name}</Link>}</td>
            <td className={styles.number}>{numberText(count.before)}</td>
            <td className={styles.number}>{numberText(count.after)}</td>
            <td className={styles.number} data-less={count.adjustment < 0 || undefined}>
              {count.adjustment > 0 && '+'}
              {numberText(count.adjustment)}
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  )
})
