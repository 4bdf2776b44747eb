import { SipSettings } from 'client/platform/collections'
import { isDesktop } from 'client/platform/device'
import { observer } from 'mobx-react-lite'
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

/**
 * Dials the number: through the phone panel, or with the device itself where that is a telephone. A text without a number
 * stays text, and so does a number that nothing can dial.
 */
export const PhoneLink = observer(function PhoneLink({ number, className, label, children = number }: PhoneLinkProps) {
  const dialled = getCallableNumber(number)
  if (!dialled || (isDesktop() && !SipSettings.findOne())) return label ? null : children
  return (
    <a href={`tel:${dialled}`} className={className} data-phone={number} aria-label={label}>
      {children}
    </a>
  )
})
