/*
 * Shows the mails of one record, switched between received and sent. The chosen folder and the
 * record go into useEmails, and its result feeds the same tools, list and pager that the mailbox
 * uses.
 */
import { t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import type { OwnerKind } from 'model/record/recordKinds'
import { useState } from 'react'
import { EmailList, EmailPages, EmailTools, hasPages } from './EmailList'
import styles from './EmailTab.module.css'
import { type Folder, useEmails } from './useEmails'

/** What was written from and to the customer behind a record. */
export const EmailTab = observer(function EmailTab({ kind, id }: { kind: OwnerKind; id: string }) {
  // The type allows four folders, but only 'full' and 'sent' are offered here: mails are not split
  // by mailbox for a record.
  const [folder, setFolder] = useState<Folder>('full')
  const emails = useEmails(folder, { kind, obj_id: id })
  return (
    <>
      <div className={styles.head}>
        <Segments
          label={t('mail')}
          value={folder}
          onChange={folder => setFolder(folder)}
          options={[
            { value: 'full', label: t('inbox'), id: 'inboxTab' },
            { value: 'sent', label: t('sent'), id: 'sentTab' },
          ]}
        />
      </div>
      <EmailTools emails={emails} />
      <EmailList emails={emails} />
      {hasPages(emails) && (
        <div className={styles.foot}>
          <EmailPages emails={emails} />
        </div>
      )}
    </>
  )
})
