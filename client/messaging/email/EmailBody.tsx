/*
 * Shows one email, received or sent, with its people, text and attachments. The two kinds have
 * different shapes, so the component first brings senders and receivers into one form and then
 * renders both alike. Html goes into a frame of its own; plain text is shown only when there is no
 * html, with its page addresses turned into links. Files that were left out are listed after the
 * real ones, with the reason.
 */
import { UnstyledButton } from '@mantine/core'
import { IconFile, IconPaperclip } from '@tabler/icons-react'
import { now } from 'client/platform/clock'
import { sizeText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { downloadLink, fileLink } from 'client/platform/uploads'
import { SiteLink } from 'client/record/SiteLink'
import { Avatar } from 'client/ui/Avatar'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmailFrame } from 'client/ui/EmailFrame'
import { observer } from 'mobx-react-lite'
import { uploadRefusal } from 'model/files/files'
import type { OpenReceivedEmail, OpenSentEmail } from 'model/messaging/emailMethods'
import { messageTimestamp } from 'model/platform/dates'
import type { RecordFile } from 'model/record/cardMethods'
import { useState } from 'react'
import styles from './EmailBody.module.css'

interface EmailBodyProps {
  email: OpenReceivedEmail | OpenSentEmail
  files: RecordFile[]
}

interface Person {
  name?: string
  address: string
}

/**
 * With both parts it gives the name followed by the address in angle brackets; otherwise whichever
 * of the two is there.
 */
const named = ({ name, address }: Person) => (name && address ? `${name} <${address}>` : name || address)

/** More of them would stand above the text than anybody reads. */
const mostNamed = 10

/** Splits a text at the addresses of pages, without what ends the sentence. */
const pages = /(https?:\/\/[^\s<>"]*[^\s<>".,;:!?)\]'])/

/**
 * The size is given as 0, so that the answer rests on the name. A left-out file that is not
 * refused this way is labelled as too large.
 */
const isProgram = (name: string) => !!uploadRefusal('email_attachments', { name, size: 0 }, true)

/** It tells from whom to whom, what it says, and what came with it. */
export const EmailBody = observer(function EmailBody({ email, files }: EmailBodyProps) {
  const { subject, text, html, createdAt } = email
  // The presence of the from key tells a received email from a sent one. A sent email has a single
  // bare address, which is wrapped so that the code below can treat it as a person.
  const from: Person[] = 'from' in email ? email.from : [{ address: email.emailFrom }]
  const to: Person[] = 'to' in email ? email.to : email.emailTo.map(address => ({ address }))
  // Names of files that did not come along. A missing or empty value becomes an empty list, so the
  // length can be added to that of the files.
  const leftOut = ('errorLogs' in email && email.errorLogs) || []
  const lacks = 'lacks' in email && email.lacks
  // An email without any sender still gets an avatar, made from an empty address.
  const [sender = { address: '' }] = from
  // Folding starts at 12 receivers, not at 11, since a button that hides a single name would save
  // nothing. With 11 all are shown; with 12 the first 10 are, and the button counts 2 more. This
  // is decided once, when the component mounts.
  const [isUnfolded, setUnfolded] = useState(to.length <= mostNamed + 1)
  // Splitting by a pattern with one capture group keeps the matches, and they land at the odd
  // indexes. A text with one address in the middle gives three parts, and only the part at index 1
  // becomes a link.
  return (
    <article className={styles.email}>
      <header className={styles.head}>
        <Avatar id={sender.address} name={sender.name || sender.address} size="medium" />
        <div className={styles.people}>
          <p>
            <span className={styles.label}>{t('contact.emailKimden')}:</span> <b>{from.map(named).join('; ')}</b>
          </p>
          <p>
            <span className={styles.label}>{t('contact.emailKime')}:</span>{' '}
            {(isUnfolded ? to : to.slice(0, mostNamed)).map(named).join('; ')}{' '}
            {!isUnfolded && (
              <UnstyledButton className={styles.more} onClick={() => setUnfolded(true)}>
                {t('and')} {t('more', { count: to.length - mostNamed })}
              </UnstyledButton>
            )}
          </p>
        </div>
        <time dateTime={createdAt.toISOString()}>{messageTimestamp(createdAt, now())}</time>
      </header>
      {html ? (
        <EmailFrame
          key={email._id}
          html={html}
          title={subject || t('emails.noSubject')}
          isOurs={'emailFrom' in email}
        />
      ) : (
        text && (
          <p className={styles.text}>
            {text.split(pages).map((part, index) =>
              index % 2 === 1 ? (
                <SiteLink key={index} typed={part}>
                  {part}
                </SiteLink>
              ) : (
                part
              ),
            )}
          </p>
        )
      )}
      {lacks && <p className={styles.lacks}>{t(lacks === 'end' ? 'emails.lacksEnd' : 'emails.opensAccount')}</p>}
      {files.length + leftOut.length > 0 && (
        <section>
          <h2 className={styles.heading}>
            <IconPaperclip aria-hidden />
            {t('attachments')}
          </h2>
          <ul className={styles.files}>
            {files.map(file => (
              <li key={file._id}>
                <FileBox file={file} />
              </li>
            ))}
            {leftOut.map((name, index) => (
              <li key={index} className={styles.leftOut}>
                <Ellipsis>{name}</Ellipsis>
                <small>{t(isProgram(name) ? 'invalidType' : 'emails.tooLarge')}</small>
              </li>
            ))}
          </ul>
        </section>
      )}
    </article>
  )
})

/** Pictures open beside us, everything else is kept on the device. */
function FileBox({ file }: { file: RecordFile }) {
  // A file without a type counts as no picture, so it is offered as a download with a plain icon.
  const isPicture = !!file.type?.startsWith('image/')
  // A picture opens in full in a new tab, while the box itself loads only the small thumbnail.
  const link = isPicture ? { href: fileLink(file), target: '_blank', rel: 'noopener' } : downloadLink(file)
  return (
    <a className={styles.file} {...link}>
      <span className={styles.preview}>
        {isPicture ? <img src={fileLink(file, 'thumbnail100')} alt="" /> : <IconFile size={18} aria-hidden />}
      </span>
      <Ellipsis>{file.name}</Ellipsis>
      <small>{sizeText(file.size, 1)}</small>
    </a>
  )
}
