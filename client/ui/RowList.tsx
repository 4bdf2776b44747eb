import type { ReactElement, ReactNode } from 'react'
import { EmptyState } from './EmptyState'
import styles from './RowList.module.css'
import { SkeletonRows } from './SkeletonRows'

interface RowListProps<Row> {
  ready: boolean
  rows: readonly Row[]
  /** Draws one row; its key is the row's. */
  row(row: Row): ReactElement
  /** Stands in place of the rows. */
  empty: ReactNode
  /** The button that adds the first one. */
  action?: ReactNode
  className?: string
}

/** Rows under each other on a white sheet. */
export function RowList<Row>({ ready, rows, row, empty, action, className = '' }: RowListProps<Row>) {
  return (
    <div className={`${styles.sheet} ${className}`}>
      {rows.length > 0 ? (
        <ul>
          {rows.map(each => {
            const element = row(each)
            return (
              <li key={element.key} className={styles.row}>
                {element}
              </li>
            )
          })}
        </ul>
      ) : ready ? (
        <EmptyState text={empty} action={action} />
      ) : (
        <SkeletonRows />
      )}
    </div>
  )
}
