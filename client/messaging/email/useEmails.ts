/*
 * Supplies one page of a mail folder, with its search, page number and ticks. Received and sent
 * mails come from different subscriptions and are turned into one row shape, so the list need not
 * tell them apart.
 */
import { useStillRows, useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { observable } from 'mobx'
import type { EmailSearch, emailFolders, ReceivedEmailRow, SentEmailRow } from 'model/messaging/emailMethods'
import { Email_Limit } from 'model/platform/codes'
import { shownPage } from 'model/platform/pages'
import { useEffect, useState } from 'react'

export type Folder = (typeof emailFolders)[number] | 'sent'

export interface EmailRow {
  _id: string
  who: string
  subject: string
  date: Date
  hasFiles: boolean
  isUnread?: boolean
  /** What it is, if it is one of ours. */
  sent?: SentEmailRow
}

/** "Ann", or "Ann and 2 more". */
const firstOf = ([first = '', ...others]: string[]) =>
  others.length > 0 ? `${first} ${t('and')} ${t('more', { count: others.length })}` : first

const common = ({ _id, subject, fileAttachments = [], createdAt }: ReceivedEmailRow | SentEmailRow) => ({
  _id,
  subject: subject || t('emails.noSubject'),
  date: createdAt,
  hasFiles: fileAttachments.length > 0,
})
const receivedRow = (email: ReceivedEmailRow): EmailRow => ({
  ...common(email),
  who: firstOf(email.from.map(({ name, address }) => name || address)),
  isUnread: !email.read,
})
const sentRow = (email: SentEmailRow): EmailRow => ({
  ...common(email),
  who: firstOf(email.emailTo),
  sent: email,
})

/** A page of a folder, for the parts of its list. */
export function useEmails(folder: Folder, search: EmailSearch) {
  const isSent = folder === 'sent'
  const wanted = JSON.stringify([folder, search])
  // The page is kept together with the folder and search it was turned in. After page 3 of one
  // search, another search reads as page 1 in the very same render, with no request for its page 3
  // in between.
  const [turned, setTurned] = useState({ wanted, page: 1 })
  const page = turned.wanted === wanted ? turned.page : 1
  // The folder type here knows no 'sent', so 'full' fills the place while this subscription is
  // switched off.
  const received = useSubscription(!isSent && 'receivedEmails', Email_Limit, page, isSent ? 'full' : folder, search)
  const sent = useSubscription(isSent && 'sentEmails', Email_Limit, page, search)
  const { ready, isChanging, keepStill } = isSent ? sent : received
  useStillRows(keepStill)
  // One set for the life of the component; it is emptied, not replaced, so whoever holds it keeps
  // seeing the current ticks.
  const [selection] = useState(() => observable.set<string>())
  // Ticks mean what is in view.
  useEffect(() => selection.clear(), [wanted, page])
  const found = isSent ? sent.docs.map(sentRow) : received.docs.map(receivedRow)
  return {
    isSent,
    isSearched: !!search.name,
    ready,
    isChanging,
    ...shownPage(found, Email_Limit),
    selection,
    page,
    turnTo: (page: number) => setTurned({ wanted, page }),
  }
}
export type Emails = ReturnType<typeof useEmails>
