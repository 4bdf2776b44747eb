import { mailLink } from 'model/platform/emailAddress'
import type { ReactNode } from 'react'

interface MailLinkProps {
  address: string
  className?: string
  /** What is shown of it. */
  children?: ReactNode
}

/** Begins a mail to the address. */
export const MailLink = ({ address, className, children = address }: MailLinkProps) => (
  <a href={mailLink(address)} className={className}>
    {children}
  </a>
)
