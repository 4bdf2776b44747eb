import { emailLink } from 'model/platform/emailAddress'
import { Fragment, type ReactNode } from 'react'
import styles from './EmailLink.module.css'

interface EmailLinkProps {
  address: string
  className?: string
  /** What is shown of it. */
  children?: ReactNode
}

/** Begins a mail to the address. */
export const EmailLink = ({ address, className, children = address }: EmailLinkProps) => (
  <a href={emailLink(address)} className={className}>
    {children}
  </a>
)

/** So little before the "@" would leave a line nearly empty. */
const shortest = 8

/** The same on as many lines as it needs: it goes on in the next with its "@", or with a "." of its domain. */
export function WholeEmailLink({ address }: Pick<EmailLinkProps, 'address'>) {
  const [name, ...domain] = address.split(/(?=@)/)
  const parts = domain.join('').split(/(?=\.)/)
  return (
    <EmailLink address={address}>
      {name}
      <wbr />
      <span className={name!.length < shortest ? undefined : styles.domain}>
        {parts.map((part, index) => (
          <Fragment key={index}>
            {index > 0 && <wbr />}
            {part}
          </Fragment>
        ))}
      </span>
    </EmailLink>
  )
}
