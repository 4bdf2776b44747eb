import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { firstOf } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import styles from './Remains.module.css'

/**
 * Names what loses its customer when contacts or companies are deleted: where he was entered twice, nothing has to. It is
 * still there to be read while they go.
 */
export const CustomerRemains = observer(function CustomerRemains({ ids }: { ids: string[] }) {
  const [names, setNames] = useState<string[]>([])
  useAnswer(() => call('namesOfSales', ids), setNames, [ids.join()])
  return names.length > 0 && <p className={styles.remains}>{t('lead.loseCustomer', { names: firstOf(names) })}</p>
})
