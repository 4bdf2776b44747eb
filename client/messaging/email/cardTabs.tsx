/*
 * Builds the e-mail tabs of a record's card: one for writing and one for reading what was
 * exchanged. Both builders return an empty list for somebody who may not send e-mail, so a card
 * can take the result as it is. The contents are loaded lazily, with skeleton rows handed over for
 * the wait.
 */
import { IconMail } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { lazy } from 'client/platform/lazy'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { canSendEmail } from 'model/accounts/userHelpers'

/**
 * The import sits in a function, so the module is not fetched when this one loads.
 */
const CardEmail = lazy(() => import('./CardEmail'), 'CardEmail')
const EmailTab = lazy(() => import('./EmailTab'), 'EmailTab')

/** Writes to the customer behind the record. */
export const emailAction = ({ facts, record }: OpenCard): CardTab[] =>
  canSendEmail(currentUser()!)
    ? [
        {
          paneId: 'tab-6',
          text: 'contact.email',
          icon: IconMail,
          draw: () => <CardEmail kind={facts.kind} id={record._id} waiting={<SkeletonRows />} />,
        },
      ]
    : []

/** What was written between the company and him. */
export const emailTab = ({ facts, record, messageCounts }: OpenCard): CardTab[] =>
  canSendEmail(currentUser()!)
    ? [
        {
          // Deals and projects have another one under that name.
          paneId: facts.kind === 'contact' || facts.kind === 'company' ? 'tab-13' : 'emails',
          text: 'contact.email',
          count: messageCounts.emails,
          draw: () => <EmailTab kind={facts.kind} id={record._id} waiting={<SkeletonRows />} />,
        },
      ]
    : []
