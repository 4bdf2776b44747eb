import { Branches, Stores } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import type { OfferItem } from 'model/deals/offers'
import styles from './OfferLines.module.css'

/** Where there is room for all fields of a line beside each other; elsewhere each has its own label. */
export const LineHead = observer(function LineHead() {
  return (
    <div className={styles.head}>
      <span>{t('product.secilmis_xidmetler_ve_mehsul')}</span>
      <span>{t('product.count')}</span>
      <span>{t('product.price')}</span>
      <span>{t('product.vergi_novu')}</span>
      <span>{t('product_total')}</span>
    </div>
  )
})

interface LineNameProps {
  line: Pick<OfferItem, '_id' | 'parentId' | 'name' | 'store' | 'branch'>
  /** Its currency, where it is not that of the offer. */
  foreign?: string
  /** Says where it comes from. */
  hasPlace?: boolean
}

export const LineName = observer(function LineName({ line, foreign, hasPlace }: LineNameProps) {
  const { _id, parentId, name, store = '', branch = '' } = line
  return (
    <>
      <p className={styles.name}>
        <Ellipsis>
          <a href={`/product/${parentId || _id}`} target="_blank" rel="noopener">
            {name}
          </a>
        </Ellipsis>
        {foreign && <span className={styles.foreign}>{foreign}</span>}
      </p>
      {hasPlace && store && (
        <p className={styles.place}>
          {[Branches.get(branch)?.name, Stores.get(store)?.name].filter(Boolean).join(' · ')}
        </p>
      )}
    </>
  )
})
