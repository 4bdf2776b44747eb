import { type Icon, IconPhone } from '@tabler/icons-react'
import { Ellipsis } from 'client/ui/Ellipsis'
import { mailLink } from 'model/platform/emailAddress'
import { getCallableNumber } from 'model/platform/phones'
import type { ReactNode } from 'react'
import styles from './reach.module.css'

interface ReachLineProps {
  icon: Icon
  /** What the icon means. */
  title?: string
  children: ReactNode
}

/** One way to reach somebody, behind the icon of its type. */
export const ReachLine = ({ icon: Icon, title, children }: ReachLineProps) => (
  <span className={styles.line}>
    <span className={styles.icon} title={title}>
      <Icon size={16} stroke={1.75} aria-hidden />
    </span>
    <Ellipsis>{children}</Ellipsis>
  </span>
)

export const PhoneLink = ({ number }: { number: string }) => (
  <ReachLine icon={IconPhone}>
    <a href={`tel:${getCallableNumber(number)}`} className={styles.number}>
      {number}
    </a>
  </ReachLine>
)

export const MailLink = ({ address }: { address: string }) => <a href={mailLink(address)}>{address}</a>
