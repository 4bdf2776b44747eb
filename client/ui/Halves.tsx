import type { ReactNode } from 'react'
import styles from './Halves.module.css'
import { SkeletonRows } from './SkeletonRows'

interface HalvesProps {
  /** Its panels, one below the other. */
  about: ReactNode
  /** What happened, or what it holds. */
  children: ReactNode
  className?: string
}

/** What a record is, and beside it all the rest; one below the other where there is no room. For a `Page` of columns. */
export const Halves = ({ about, children, className = '' }: HalvesProps) => (
  <div className={`${styles.halves} ${className}`}>
    <div className={styles.half}>{about}</div>
    <div className={styles.half}>{children}</div>
  </div>
)

/** Stands for a card that is on its way. */
export const HalvesLoading = () => (
  <div className={styles.waiting}>
    <div className={styles.head} />
    <Halves about={<SkeletonRows />}>
      <SkeletonRows count={6} />
    </Halves>
  </div>
)
