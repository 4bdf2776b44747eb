import { ActionIcon, Tooltip } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { ReactNode } from 'react'
import styles from './AddNew.module.css'

/** For a field's `inputContainer`: a "+" beside the field, which adds what the field does not offer yet. */
export const withAddNew = (onAddNew: (() => void) | undefined, names: { id?: string; className?: string } = {}) =>
  onAddNew &&
  ((field: ReactNode) => (
    <div className={styles.line}>
      {field}
      <Tooltip label={t('lead.newAdd')}>
        <ActionIcon
          variant="default"
          size="var(--control-medium)"
          id={names.id}
          className={`${names.className ?? ''} ${styles.button}`}
          aria-label={t('lead.newAdd')}
          onClick={onAddNew}
        >
          <IconPlus size={16} stroke={1.75} />
        </ActionIcon>
      </Tooltip>
    </div>
  ))
