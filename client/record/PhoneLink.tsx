import { SipSettings } from 'client/platform/collections'
import { isDesktop } from 'client/platform/device'
import { observer } from 'mobx-react-lite'
import { phoneNumberToDial } from 'model/platform/phones'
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
export function NumberLink({ number, className = '', label, children = number }: PhoneLinkProps) {
  const dialled = phoneNumberToDial(number)
  if (!dialled) return label ? null : children
  return (
    <a
      href={`tel:${dialled}`}
      className={`callButton ${className}`}
      data-phone={number}
      aria-label={label}
      data-once
      // What it stands on may be dragged.
      draggable={false}
    >
      {children}
    </a>
  )
}

/** The same, where something can dial: the device itself, or the company's exchange. */
export const PhoneLink = observer(function PhoneLink(props: PhoneLinkProps) {
  const { number, label, children = number } = props
  if (isDesktop() && !SipSettings.findOne()) return label ? null : children
  return <NumberLink {...props} />
})
