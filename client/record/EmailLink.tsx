import { emailLink } from 'model/platform/emailAddress'
import type { ReactNode } from 'react'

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
