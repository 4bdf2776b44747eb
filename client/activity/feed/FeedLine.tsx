import type { Icon } from '@tabler/icons-react'
import { TimeAgo } from 'client/ui/TimeAgo'
import type { ReactNode } from 'react'
import styles from './FeedLine.module.css'

/** Added, changed, gone; followed or moved between here and a file; won or done; taken back. */
export type FeedColour = 'bg-success' | 'bg-warning' | 'bg-danger' | 'bg-info' | 'bg-primary' | 'bg-default'

interface FeedLineProps {
  icon?: Icon
  colour?: FeedColour
  actor?: ReactNode
  date: Date
  className?: string
  isGone?: boolean
  /** Small buttons at its end. */
  tools?: ReactNode
  children: ReactNode
}

/** Something that happened: what kind of thing, a sentence, and when. */
export const FeedLine = ({
  icon: Icon,
  colour = 'bg-default',
  actor,
  date,
  className = '',
  isGone,
  tools,
  children,
}: FeedLineProps) => (
  <li className={`stream ${styles.line} ${className}`} inert={isGone}>
    <span className={`stream-badge ${colour} ${styles.badge}`}>{Icon && <Icon aria-hidden />}</span>
    {actor && <span className={`img_action_list ${styles.avatar}`}>{actor}</span>}
    <p className={`stream-panel stream-info ${styles.text}`}>{children}</p>
    <span className={`date ${styles.time}`}>
      <TimeAgo date={date} />
    </span>
    {tools && <span className={styles.tools}>{tools}</span>}
  </li>
)
