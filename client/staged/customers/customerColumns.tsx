import { UnstyledButton } from '@mantine/core'
import { can, canEdit, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { plainLink, withOthers } from 'client/record/list/cells'
import type { ListColumn } from 'client/record/list/ListTable'
import type { Document } from 'live/selector'
import { shownNumber } from 'model/platform/phones'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'
import type { CallStatus } from 'model/telephony/telephony'
import { Link } from 'react-router'
import styles from './customerColumns.module.css'

/** What has a number in it, with whom that belongs to. */
export interface NumberRow extends Document, Omit<Caller, 'leads'> {
  number: string
  /** Of a call. */
  callStatus?: CallStatus
}

/** A number, and what kind of customer it is to belong to. */
export interface Attached {
  kind: CustomerKind
  number: string
}
export type Attach = (attached: Attached) => void

const columns = {
  contact: { title: 'menu.contact', list: 'contacts' },
  company: { title: 'menu.company', list: 'companies' },
} as const
const customerKinds = ['contact', 'company'] as const

/** Whose number it is; where nobody has it, a way to say so. */
export const customerColumns = (
  attach?: Attach,
  kinds: readonly CustomerKind[] = customerKinds,
): ListColumn<NumberRow>[] =>
  kinds
    .filter(kind => can(recordKinds[kind].module, 'show'))
    .map((kind, index) => ({
      key: kind,
      title: t(columns[kind].title),
      width: 160,
      cell: row =>
        linksTo(customersOf(row, [kind])) ||
        (row.isKnown && index === 0 && <span className={styles.known}>{t('telephony.knownCustomer')}</span>) ||
        (attach && isUnknown(row) && <UnknownOwner kind={kind} attach={attach} {...row} />),
    }))

/** The extension of a colleague is no customer's, and a withheld number nobody's. */
const isUnknown = ({ number, contacts, companies, isKnown, callStatus }: NumberRow) =>
  !!number && !isKnown && contacts.length === 0 && companies.length === 0 && callStatus !== 'internal'

export const customersOf = (row: NumberRow, kinds: readonly CustomerKind[] = customerKinds) =>
  kinds.flatMap(kind =>
    row[columns[kind].list].map(customer => ({
      path: recordKinds[kind].path + customer._id,
      name: 'contactname' in customer ? customer.contactname : customer.companyname,
    })),
  )

/** The first one, and how many more there are. */
export const linksTo = (records: readonly { path: string; name: string }[]) =>
  records.length > 0 && (
    <span className={styles.names}>
      {withOthers(
        records.map(({ name }) => name),
        name => plainLink(records[0]!.path, name),
      )}
    </span>
  )

/** Whether the person may write somebody down together with his number. */
export const mayAddOwner = (kind: CustomerKind) =>
  can(recordKinds[kind].module, 'add') && canSee(recordKinds[kind].module, 'phones')

interface UnknownOwnerProps extends Attached {
  attach: Attach
}

function UnknownOwner({ kind, number, attach }: UnknownOwnerProps) {
  const { module, addPath } = recordKinds[kind]
  const named = (what: string) => `${what}: ${t(columns[kind].title)}, ${shownNumber(number)}`
  return (
    <span className={styles.unknown}>
      {mayAddOwner(kind) && (
        <Link to={`${addPath}?phone=${encodeURIComponent(shownNumber(number))}`} aria-label={named(t('menu.new'))}>
          {t('menu.new')}
        </Link>
      )}
      {canEdit(module, 'phones') && (
        <UnstyledButton
          className={kind === 'contact' ? 'openContactSearchModal' : 'openCompanySearchModal'}
          aria-label={named(t('existing'))}
          onClick={() => attach({ kind, number })}
        >
          {t('existing')}
        </UnstyledButton>
      )}
    </span>
  )
}
