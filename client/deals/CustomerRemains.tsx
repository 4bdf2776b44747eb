import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { firstOf } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import styles from './Remains.module.css'

/** Names what loses its customer when contacts or companies are deleted: where he was entered twice, nothing has to. */
export const CustomerRemains = observer(function CustomerRemains({ ids }: { ids: string[] }) {
  const { docs } = useSubscription('customerRemains', ids)
  // A project is mostly called as its deal.
  const names = [...new Set(docs.flatMap(({ names }) => names))]
  return names.length > 0 && <p className={styles.remains}>{t('lead.loseCustomer', { names: firstOf(names) })}</p>
})
