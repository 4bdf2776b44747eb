import { useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { currencyName, firstOf } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import styles from './Remains.module.css'

/** Says what stays of sales when their deals are reopened or deleted, and how to undo that. */
export const DealRemains = observer(function DealRemains({ ids }: { ids: string[] }) {
  const { docs } = useSubscription('leadRemains', ids)
  const projects = docs
    .flatMap(({ owing }) => owing ?? [])
    .map(({ projectname, debt, currency }) => `${projectname} (${centsText(debt)} ${currencyName(currency)})`)
  return (
    <>
      {projects.length > 0 && (
        <p className={styles.remains}>
          {t(projects.length > 1 ? 'lead.projectsStay' : 'lead.projectStays', { projects: firstOf(projects) })}
        </p>
      )}
      {docs.some(({ hasSold }) => hasSold) && <p className={styles.remains}>{t('lead.goodsStaySold')}</p>}
    </>
  )
})
