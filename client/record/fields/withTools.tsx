import { ActionIcon, Tooltip } from '@mantine/core'
import { IconExternalLink, IconPlus } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './withTools.module.css'

interface BesideField {
  /** What the field is called. */
  label: ReactNode
  /** A "+", which adds what the field does not offer yet. */
  onAddNew?: (() => void) | undefined
  /** Outside scripts know the "+" by these. */
  names?: { id?: string; className?: string }
  /** Where the page of what is chosen stands: an arrow opens it. Empty while nothing is chosen. */
  path?: string | undefined
}

/** For a field's `inputContainer`: what stands beside the field. */
export const withTools = ({ label, onAddNew, names = {}, path }: BesideField) =>
  !onAddNew && path === undefined
    ? undefined
    : (field: ReactNode) => (
        <div className={styles.line}>
          {field}
          {onAddNew && (
            <Tooltip label={t('lead.newAdd')}>
              <ActionIcon
                variant="default"
                size="var(--control-medium)"
                id={names.id}
                className={`${names.className ?? ''} ${styles.button}`}
                aria-label={`${t('lead.newAdd')}: ${label}`}
                onClick={onAddNew}
              >
                <IconPlus />
              </ActionIcon>
            </Tooltip>
          )}
          {path && (
            <ActionIcon
              component={Link}
              to={path}
              target="_blank"
              size="var(--control-medium)"
              className={styles.open}
              aria-label={t('openInNewTab')}
            >
              <IconExternalLink />
            </ActionIcon>
          )}
        </div>
      )
