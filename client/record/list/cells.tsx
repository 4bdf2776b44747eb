import { t } from 'client/platform/texts'
import { EmailLink } from 'client/record/EmailLink'
import { PhoneLink } from 'client/record/PhoneLink'
import { Portrait } from 'client/record/people'
import { SiteLink, siteText } from 'client/record/SiteLink'
import { Ellipsis } from 'client/ui/Ellipsis'
import { TagList } from 'client/ui/TagList'
import type { Document } from 'live/selector'
import type { EmailEntry, PhoneEntry, SocialEntry } from 'model/contacts/contacts'
import { displayTableDateTime } from 'model/platform/dates'
import { Fragment, type ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './cells.module.css'

/** Figures below each other have one width; in words that would pull the hyphens apart. */
const Text = ({ children }: { children: string }) => (
  <Ellipsis className={/^[\d+(]/.test(children) ? styles.figures : ''}>{children}</Ellipsis>
)

/** What a row of any list may hold under a column's key; text stays text, whatever signs it has. */
export function textCell(value: unknown): ReactNode {
  const text = Array.isArray(value) ? value.join(', ') : (value ?? '')
  return text === '' ? null : <Text>{String(text)}</Text>
}

export const nameCell = (path: string, name: string) => (
  <Link to={path} className={styles.name}>
    <Ellipsis>{name}</Ellipsis>
  </Link>
)

/** The name of a record that opens without a page of its own. */
export const nameButton = (name: string, open: () => void) => (
  <button type="button" className={styles.name} onClick={open}>
    <Ellipsis>{name}</Ellipsis>
  </button>
)

/** The main one, and how many more there are. */
export function withOthers(values: readonly string[], main: (value: string) => ReactNode) {
  const [first, ...others] = values
  if (first === undefined) return null
  return (
    <span className={styles.inLine}>
      {main(first)}
      {others.length > 0 && (
        <span className={styles.others} title={others.join('\n')}>
          +{others.length}
        </span>
      )}
    </span>
  )
}

/** Leads to another record than that of the row. */
export const plainLink = (to: string, text: string) => (
  <Link to={to} className={styles.plainLink}>
    <Text>{text}</Text>
  </Link>
)

/** Several of them, in one line. */
export const plainLinks = (path: string, records: readonly { _id: string; name: string }[]) =>
  records.length > 0 && (
    <Ellipsis>
      {records.map(({ _id, name }, index) => (
        <Fragment key={_id}>
          {index > 0 && ', '}
          <Link to={path + _id} className={styles.inText}>
            {name}
          </Link>
        </Fragment>
      ))}
    </Ellipsis>
  )

export const phoneLink = (number: string) => (
  <PhoneLink number={number} className={styles.plainLink}>
    <Text>{number}</Text>
  </PhoneLink>
)
const emailLink = (address: string) => (
  <EmailLink address={address} className={styles.plainLink}>
    <Ellipsis>{address}</Ellipsis>
  </EmailLink>
)
const siteLink = (typed: string) => (
  <SiteLink typed={typed} className={styles.plainLink}>
    <Ellipsis>{siteText(typed)}</Ellipsis>
  </SiteLink>
)

/** What rows of several kinds have in common. */
export interface AnyRow extends Document {
  responsibleUser?: string
  responsibleUserId?: string
  phones?: PhoneEntry[]
  emails?: EmailEntry[]
  social?: SocialEntry[]
  web_site?: string
  tagIds?: string[]
  groupId?: string
  createdAt?: Date
  custom?: Record<string, string>
}

/** The cells that look the same in every list, by column key. */
const sharedCells: Record<string, (row: AnyRow) => ReactNode> = {
  responsibleUser: ({ responsibleUserId = '', responsibleUser: name }) =>
    name && (
      <span className={styles.inLine}>
        <Portrait id={responsibleUserId} name={name} />
        <Ellipsis>{name}</Ellipsis>
      </span>
    ),
  phones: ({ phones = [] }) =>
    withOthers(
      phones.map(({ number }) => number),
      phoneLink,
    ),
  emails: ({ emails = [] }) =>
    withOthers(
      emails.map(({ value }) => value),
      emailLink,
    ),
  social: ({ social = [] }) =>
    withOthers(
      social.map(({ link }) => link),
      siteLink,
    ),
  web_site: row => row.web_site && siteLink(row.web_site),
  tagIds: ({ tagIds = [] }) => tagIds.length > 0 && <TagList tags={tagIds.map(name => ({ _id: name, name }))} />,
  groupId: ({ groupId }) => textCell(groupId === 'none' ? t('company.herkes') : groupId),
  createdAtDate: ({ createdAt }) => textCell(displayTableDateTime(createdAt)),
}

/** The cell of any column that a kind does not draw itself: shared, or what the row or its custom fields hold as text. */
export const sharedCell = (key: string) =>
  sharedCells[key] ??
  ((row: AnyRow) => textCell(Object.hasOwn(row, key) ? row[key as keyof AnyRow] : row.custom?.[key]))
