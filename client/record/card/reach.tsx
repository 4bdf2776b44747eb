/*
 * Draws phone numbers and email addresses as lines with an icon in front, and as labelled rows of
 * a property list. Both kinds of line go through `ReachLine`, so they share one layout. Phone
 * entries are split into single numbers before they are counted, so an entry with two numbers
 * followed by one with a single number gives rows 0, 1 and 2, and only row 0 carries the label.
 */
import { type Icon, IconBuilding, IconDots, IconPhone, IconUser } from '@tabler/icons-react'
import { t, textOf } from 'client/platform/texts'
import { WholeEmailLink } from 'client/record/EmailLink'
import { typeLabel } from 'client/record/fields/valueRows'
import { PhoneLink } from 'client/record/PhoneLink'
import { Property } from 'client/ui/Properties'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import type { EmailType } from 'model/platform/codes'
import { separateNumbers } from 'model/platform/phones'
import type { ReactNode } from 'react'
import styles from './reach.module.css'

interface ReachLineProps {
  icon: Icon
  /** What the icon means. */
  title?: string
  /**
   * Comes after the icon, which is hidden from screen readers, so the content has to be
   * understandable without it.
   */
  children: ReactNode
}

/** One way to reach somebody, behind the icon of its type. */
export const ReachLine = ({ icon: Icon, title, children }: ReachLineProps) => (
  <span className={styles.line}>
    <span className={styles.icon} title={title}>
      <Icon aria-hidden />
    </span>
    <span className={styles.way}>{children}</span>
  </span>
)

export const PhoneLine = ({ number }: { number: string }) => (
  <ReachLine icon={IconPhone}>
    <PhoneLink number={number} className={styles.number} />
  </ReachLine>
)

/** Each number in a line of its own, behind one label, also where several were written into one field. */
export const PhoneProperties = ({ phones }: { phones: PhoneEntry[] }) =>
  phones
    .flatMap(({ number }) => separateNumbers(number))
    .map((number, index) => (
      <Property key={index} label={index === 0 && t('contact.phones')} isLong>
        <PhoneLine number={number} />
      </Property>
    ))

/**
 * Typed as a full record, so a new `EmailType` does not compile until it has an icon here.
 */
const emailIcons: Record<EmailType, Icon> = { private: IconUser, company: IconBuilding, other: IconDots }

interface EmailLineProps {
  address: string
  type: EmailType
}

/**
 * The icon alone tells the type, so its label is given as the title that appears on hovering.
 */
export const EmailLine = ({ address, type }: EmailLineProps) => (
  <ReachLine icon={emailIcons[type]} title={textOf(typeLabel('emails', type))}>
    <WholeEmailLink address={address} />
  </ReachLine>
)

/** The same for addresses as `PhoneProperties` for numbers. */
export const EmailProperties = ({ emails }: { emails: EmailEntry[] }) =>
  emails.map(({ value, type }, index) => (
    <Property key={index} label={index === 0 && t('contact.emails')} isLong>
      <EmailLine address={value} type={type} />
    </Property>
  ))
