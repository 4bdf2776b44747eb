import { placePaths } from 'client/organisation/placePaths'
import { Branches, Stores } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { shortageText } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { taxName } from 'client/record/names'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import type { OfferItem } from 'model/deals/offers'
import { lineKey, type Offerable, offerablesOf } from 'model/products/offerable'
import { recordKinds } from 'model/record/recordKinds'
import type { ReactNode } from 'react'
import { missingOf } from './lines'
import styles from './OfferLines.module.css'

export const lineTitles = () => [
  t('product.secilmis_xidmetler_ve_mehsul'),
  t('product.count'),
  t('product.price'),
  t('product.vergi_novu'),
  t('product_total'),
]

export const taxText = ({ tax_type, percent }: Pick<OfferItem, 'tax_type' | 'percent'>) =>
  tax_type ? taxName(tax_type, percent) : t('product.vergisiz')

/** Where there is room for all fields of a line beside each other; elsewhere each has its own label. */
export const LineHead = observer(function LineHead() {
  return (
    <div className={styles.head}>
      {lineTitles().map(title => (
        <span key={title}>{title}</span>
      ))}
    </div>
  )
})

/** What can be offered of the products of these lines, with what their stores have now. */
export function useStock(lines: readonly Pick<OfferItem, '_id' | 'parentId'>[]) {
  const ids = [...new Set(lines.flatMap(({ parentId, _id }) => parentId || _id || []))].sort()
  const { docs } = useSubscription(ids.length > 0 && 'offeredStock', ids)
  return new Map(docs.flatMap(offerablesOf).map(item => [lineKey(item), item]))
}

interface MissingProps {
  line: Pick<OfferItem, 'store' | 'count'>
  now: Offerable | undefined
}

/** Says at a line that it could not be sold now. */
export const Missing = observer(function Missing({ line, now }: MissingProps) {
  const missing = missingOf(line, now)
  const store = Stores.get(line.store ?? '')?.name
  return missing && store ? <p className={styles.short}>{shortageText({ store, ...missing })}</p> : null
})

interface LineNameProps {
  line: Pick<OfferItem, '_id' | 'parentId' | 'name' | 'store' | 'branch'> & { storeName?: string; branchName?: string }
  /** Its currency, where it is not that of the offer. */
  foreign?: string
  /** It was neither deleted nor hidden from the person. */
  hasPage: boolean
  /** Says where it comes from. */
  hasPlace?: boolean
}

export const LineName = observer(function LineName({ line, foreign, hasPage, hasPlace }: LineNameProps) {
  const { _id, parentId, name, store = '', branch = '' } = line
  const [storeNow, branchNow] = [Stores.get(store)?.name, Branches.get(branch)?.name]
  const { storeName = storeNow, branchName = branchNow } = line
  return (
    <>
      <p className={styles.name}>
        <Ellipsis>
          {hasPage ? <PageLink to={recordKinds.product.path + (parentId || _id)}>{name}</PageLink> : name}
        </Ellipsis>
        {foreign && <span className={styles.foreign}>{foreign}</span>}
      </p>
      {hasPlace && storeName && (
        <p className={styles.place}>
          {branchNow && can('settings', 'show') ? (
            <PageLink to={placePaths.branch + branch}>{branchName}</PageLink>
          ) : (
            branchName
          )}
          {branchName && ' · '}
          {storeNow && can('stores', 'show') ? (
            <PageLink to={placePaths.store + store}>{storeName}</PageLink>
          ) : (
            storeName
          )}
        </p>
      )}
    </>
  )
})

/** Leaves the offer open that somebody reads or writes. */
const PageLink = ({ to, children }: { to: string; children: ReactNode }) => (
  <a href={to} target="_blank" rel="noopener">
    {children}
  </a>
)
