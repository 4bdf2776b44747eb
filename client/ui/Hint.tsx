import { IconAlertTriangle, IconInfoCircle } from '@tabler/icons-react'
import type { ReactNode } from 'react'
import styles from './Hint.module.css'

interface HintProps {
  /** Something is lost by whoever does not read it. */
  isWarning?: boolean
  children: ReactNode
}

/** What somebody has to know before he fills in the form below it. */
export function Hint({ isWarning = false, children }: HintProps) {
  const Icon = isWarning ? IconAlertTriangle : IconInfoCircle
  return (
    <p className={styles.hint} data-warning={isWarning || undefined}>
      <Icon size={18} aria-hidden />
      <span>{children}</span>
    </p>
  )
}
