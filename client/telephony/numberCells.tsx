/*
 * Makes the parts that lists of numbers share: the column that dials, the column that ticks rows,
 * and the item on a phone. They work for any row that extends NumberRow, and what is particular to
 * a list comes in as a function, such as isNew or about.
 */
import { IconPhone } from '@tabler/icons-react'
import { now } from 'client/platform/clock'
import { t } from 'client/platform/texts'
import type { ListColumn } from 'client/record/list/ListTable'
import type { PhoneItem } from 'client/record/list/PhoneList'
import { ChooseAll, RowBox } from 'client/record/list/selection'
import { PhoneLink } from 'client/record/PhoneLink'
import { customersOf, type NumberRow } from 'client/staged/customers/customerColumns'
import type { ObservableSet } from 'mobx'
import { shortMoment } from 'model/platform/dates'
import { shownNumber } from 'model/platform/phones'
import type { ReactNode } from 'react'
import { numberName } from './callLook'
import styles from './numberCells.module.css'

/** Dials. What nobody has looked at yet has a dot and a strong number. */
export const numberColumn = <Row extends NumberRow>(isNew: (row: Row) => boolean): ListColumn<Row> => ({
  key: 'number',
  title: t('number'),
  width: 160,
  isName: true,
  // A row without a number gets plain text in place of the link, as there is nothing to dial.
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

/**
 * The head ticks just the rows given here. It shares one observable set with the boxes, so each
 * shows what the other did.
 */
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

/** The two lines of a row on a phone: whose number it is, which is called from there, and what else `about` tells. */
export function phoneItemOf(
  row: NumberRow,
  date: Date,
  about: (other: string | undefined | false) => ReactNode,
  name = '',
): PhoneItem {
  // With two customers the title is the first and about gets the second. With one, about gets the
  // number. With no customer and no name the number is the title already, so about gets the text
  // for a known customer, or a falsy value.
  const [first, second] = customersOf(row)
  const number = numberName(row.number)
  // An empty name counts as none, so the number takes its place.
  const title = first?.name ?? (name || number)
  return {
    title,
    about: about(second?.name ?? (title !== number ? number : row.isKnown && t('telephony.knownCustomer'))),
    phone: row.number,
    amount: <time className={styles.time}>{shortMoment(date, now())}</time>,
  }
}
