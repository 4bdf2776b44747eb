import { Button } from '@mantine/core'
import { IconHome } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './Notice.module.css'
import { useNewHeading } from './useNewHeading'
import { useTabTitle } from './useTabTitle'

interface NoticeProps {
  title: string
  about?: string
  /** Stands above the title. */
  picture?: ReactNode
  className?: string
  /** Another way on than the start page. */
  way?: ReactNode
}

/** Stands in place of a page: why it is not there, and the way back. */
export const Notice = observer(function Notice({ title, about, picture, className = '', way }: NoticeProps) {
  const heading = useNewHeading()
  useTabTitle(title)
  return (
    <div className={`${className} ${styles.notice}`}>
      {picture}
      <h1 {...heading} className={styles.title}>
        {title}
      </h1>
      {about && <h2 className={styles.about}>{about}</h2>}
      <div className={styles.way}>
        {way ?? (
          <Button component={Link} to="/" leftSection={<IconHome />}>
            {t('home')}
          </Button>
        )}
      </div>
    </div>
  )
})
