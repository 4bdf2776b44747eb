import { type Icon, IconMail, IconPhone } from '@tabler/icons-react'
import { MailLink } from 'client/record/MailLink'
import { PhoneLink } from 'client/record/PhoneLink'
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
    <span className={styles.way}>{children}</span>
  </span>
)

export const PhoneLine = ({ number }: { number: string }) => (
  <ReachLine icon={IconPhone}>
    <PhoneLink number={number} className={styles.number} />
  </ReachLine>
)

interface MailLineProps extends Partial<Omit<ReachLineProps, 'children'>> {
  address: string
}

/** An address that is too long for one line goes on in the next with its "@". */
export function MailLine({ address, icon = IconMail, title }: MailLineProps) {
  const [name, ...domain] = address.split(/(?=@)/)
  return (
    <ReachLine icon={icon} title={title}>
      <MailLink address={address}>
        {name}
        <span className={styles.domain}>{domain}</span>
      </MailLink>
    </ReachLine>
  )
}
