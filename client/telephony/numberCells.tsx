import { UnstyledButton } from '@mantine/core'
import { IconPhone } from '@tabler/icons-react'
import { can, canEdit, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { plainLink, withOthers } from 'client/record/list/cells'
import type { ListColumn } from 'client/record/list/ListTable'
import type { PhoneItem } from 'client/record/list/PhoneList'
import { ChooseAll, RowBox } from 'client/record/list/selection'
import { PhoneLink } from 'client/record/PhoneLink'
import type { Document } from 'live/selector'
import type { ObservableSet } from 'mobx'
import { shortMoment } from 'model/platform/dates'
import { shownNumber } from 'model/platform/phones'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'
import type { CallStatus } from 'model/telephony/telephony'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import type { Attached } from './AttachNumber'
import { numberName } from './callLook'
import styles from './numberCells.module.css'

/** What has a number in it, with whom that belongs to. */
export interface NumberRow extends Document, Omit<Caller, 'leads'> {
  number: string
  /** Of a call. */
  callStatus?: CallStatus
}

export type Attach = (attached: Attached) => void

/** Dials. What nobody has looked at yet has a dot and a strong number. */
export const numberColumn = <Row extends NumberRow>(isNew: (row: Row) => boolean): ListColumn<Row> => ({
  key: 'number',
  title: t('number'),
  width: 160,
  isName: true,
  cell: row => (
    <span className={styles.number} data-new={isNew(row) || undefined}>
      {row.number ? (
        <PhoneLink number={row.number} className={styles.call}>
          <IconPhone aria-hidden />
          {shownNumber(row.number)}
        </PhoneLink>
      ) : (
        <span className={styles.call}>{numberName()}</span>
      )}
    </span>
  ),
})

export const tickColumn = <Row extends NumberRow>(
  selection: ObservableSet<string>,
  rows: readonly Row[],
): ListColumn<Row> => ({
  key: 'action',
  title: t('choose'),
  width: 48,
  head: <ChooseAll id="checkAllNumbers" selection={selection} ids={rows.map(({ _id }) => _id)} />,
  cell: ({ _id, number }) => (
    <RowBox className="checkedNumbers" selection={selection} id={_id} name={numberName(number)} />
  ),
})

const columns = {
  contact: { title: 'menu.contact', list: 'contacts' },
  company: { title: 'menu.company', list: 'companies' },
} as const

/** Whose number it is; where nobody has it, a way to say so. */
export const customerColumns = (
  attach?: Attach,
  kinds: readonly CustomerKind[] = ['contact', 'company'],
): ListColumn<NumberRow>[] =>
  kinds
    .filter(kind => can(recordKinds[kind].module, 'show'))
    .map(kind => ({
      key: kind,
      title: t(columns[kind].title),
      width: 160,
      cell: row =>
        linksTo(customersOf(kind, row)) ||
        (row.isKnown && kind === kinds[0] && <span className={styles.known}>{t('telephony.knownCustomer')}</span>) ||
        (attach && isUnknown(row) && <UnknownOwner kind={kind} attach={attach} {...row} />),
    }))

/** The extension of a colleague is no customer's, and a withheld number nobody's. */
const isUnknown = ({ number, contacts, companies, isKnown, callStatus }: NumberRow) =>
  !!number && !isKnown && contacts.length === 0 && companies.length === 0 && callStatus !== 'internal'

export const customersOf = (kind: CustomerKind, row: NumberRow) =>
  row[columns[kind].list].map(customer => ({
    path: recordKinds[kind].path + customer._id,
    name: 'contactname' in customer ? customer.contactname : customer.companyname,
  }))

/** The two lines of a row on a phone: whose number it is, which is called from there, and what else `about` tells. */
export function phoneItemOf(
  row: NumberRow,
  date: Date,
  about: (other: string | undefined) => ReactNode,
  name = '',
): PhoneItem {
  const [first, second] = [...customersOf('contact', row), ...customersOf('company', row)]
  const number = numberName(row.number)
  const title = first?.name ?? (name || number)
  return {
    title,
    path: first?.path,
    about: about(second?.name ?? (title === number ? undefined : number)),
    phone: row.number,
    amount: <time className={styles.time}>{shortMoment(date)}</time>,
  }
}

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

interface UnknownOwnerProps extends Attached {
  attach: Attach
}

function UnknownOwner({ kind, number, attach }: UnknownOwnerProps) {
  const { module, addPath } = recordKinds[kind]
  // Somebody may have it, and only the person does not see that.
  if (!canSee(module, 'phones')) return null
  const named = (what: string) => `${what}: ${t(columns[kind].title)}, ${shownNumber(number)}`
  return (
    <span className={styles.unknown}>
      {can(module, 'add') && (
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
