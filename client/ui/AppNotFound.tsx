import { Button } from '@mantine/core'
import { IconHome } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './AppNotFound.module.css'

/** Stands where an address leads nowhere, a record does not exist or access is refused. */
export const AppNotFound = observer(function AppNotFound() {
  return (
    <div className={`error ${styles.page}`}>
      <p className={styles.bubble}>{t('ups')}</p>
      <p className={styles.digits}>
        <span>4</span>
        <span>0</span>
        <span>4</span>
      </p>
      <h1 className={styles.title}>{t('notFound')}</h1>
      <h2 className={styles.about}>{t('notFoundtext')}</h2>
      <Button component={Link} to="/" leftSection={<IconHome size={16} stroke={1.75} />}>
        {t('home')}
      </Button>
    </div>
  )
})
