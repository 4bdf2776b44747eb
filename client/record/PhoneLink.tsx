import { getCallableNumber } from 'model/platform/phones'
import type { ReactNode } from 'react'

interface PhoneLinkProps {
  number: string
  className?: string
  /** Says what a link does that shows no more than an icon. */
  label?: string
  /** What is shown of it. */
  children?: ReactNode
}

/** Dials the number. A text without one stays text, and has no icon. */
export function PhoneLink({ number, className, label, children = number }: PhoneLinkProps) {
  const dialled = getCallableNumber(number)
  if (!dialled) return label ? null : children
  return (
    <a href={`tel:${dialled}`} className={className} data-phone={number} aria-label={label}>
      {children}
    </a>
  )
}
