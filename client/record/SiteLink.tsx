import { webLink } from 'model/platform/webLink'
import { Fragment, type ReactNode } from 'react'

interface SiteLinkProps {
  typed: string
  className?: string
  /** What is shown of it. */
  children?: ReactNode
}

/** What people call the page. */
export const siteText = (address: string) => address.replace(/^https?:\/\//i, '')

/** The same on as many lines as it needs: it goes on in the next behind a "/", or with a "." of its domain. */
const wholeText = (address: string) =>
  siteText(address)
    .split(/(?<=\/)|(?<!\/.*)(?=\.)/)
    .map((part, index) => (
      <Fragment key={index}>
        {index > 0 && <wbr />}
        {part}
      </Fragment>
    ))

/** Only pages are linked: what else was typed there, perhaps a script, stays text. */
export function SiteLink({ typed, className, children = wholeText(typed) }: SiteLinkProps) {
  const address = webLink(typed)
  if (!address) return children
  return (
    <a href={address} target="_blank" rel="noopener noreferrer" className={className}>
      {children}
    </a>
  )
}
