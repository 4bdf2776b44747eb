import { ActionIcon } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './SelectionBar.module.css'

interface SelectionBarProps {
  /** How many rows are ticked; without any there is no bar. */
  count: number
  onClear(): void
  /** What can be done with them. */
  children: ReactNode
}

/** Floats over the last rows, so that the table never moves. It stands before the table, which has a hundred stops. */
export const SelectionBar = observer(function SelectionBar({ count, onClear, children }: SelectionBarProps) {
  if (count === 0) return null
  return (
    <div className={styles.bar} role="toolbar" aria-label={t('table.selected', { count })}>
      <span className={styles.count}>{t('table.selected', { count })}</span>
      <ActionIcon aria-label={t('table.clearSelection')} title={t('table.clearSelection')} onClick={onClear}>
        <IconX />
      </ActionIcon>
      <div className={styles.actions}>{children}</div>
    </div>
  )
})
