import { webLink } from 'model/platform/webLink'
import type { ReactNode } from 'react'

interface SiteLinkProps {
  typed: string
  className?: string
  /** What is shown of it. */
  children?: ReactNode
}

/** What people call the page. */
export const siteText = (address: string) => address.replace(/^https?:\/\//i, '')

/** Only pages are linked: what else was typed there, perhaps a script, stays text. */
export function SiteLink({ typed, className, children = siteText(typed) }: SiteLinkProps) {
  const address = webLink(typed)
  if (!address) return children
  return (
    <a href={address} target="_blank" rel="noopener noreferrer" className={className}>
      {children}
    </a>
  )
}
