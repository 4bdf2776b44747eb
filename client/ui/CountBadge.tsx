import styles from './CountBadge.module.css'

interface CountBadgeProps {
  count: number | undefined
  /** It counts what nobody has looked at yet, so it has the accent. */
  isNew?: boolean
  /** Says "0" too, where people look for the number. */
  isAlways?: boolean
  className?: string
}

/** A small number; none for nothing. */
export function CountBadge({ count, isNew = false, isAlways = false, className = '' }: CountBadgeProps) {
  if (count === undefined || (count === 0 && !isAlways)) return null
  return (
    <span
      className={`${styles.count} ${className}`}
      data-new={(isNew && count > 0) || undefined}
      data-none={count === 0 || undefined}
    >
      {count > 100 ? '100+' : count}
    </span>
  )
}
