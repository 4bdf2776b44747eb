import styles from './SkeletonRows.module.css'

/** Grey bars as high as the rows that are on their way. */
export const SkeletonRows = ({ count = 8 }: { count?: number }) => (
  <div role="status" aria-busy>
    {Array.from({ length: count }, (_, row) => (
      <div key={row} className={styles.row} />
    ))}
  </div>
)
