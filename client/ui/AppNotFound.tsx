import { useHasEntryState } from 'client/platform/entryState'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import styles from './AppNotFound.module.css'
import { Notice } from './Notice'

/** Stands where an address leads nowhere, a record does not exist or access is refused. */
export const AppNotFound = observer(function AppNotFound() {
  // Somebody may be looking at it while a colleague deletes it.
  const wasThere = useHasEntryState('page')
  return (
    <Notice
      className="error"
      title={t('notFound')}
      about={t(wasThere ? 'isGoneText' : 'notFoundtext')}
      picture={
        <>
          <p className={styles.bubble}>{t('ups')}</p>
          <p className={styles.digits}>
            <span>4</span>
            <span>0</span>
            <span>4</span>
          </p>
        </>
      }
    />
  )
})
