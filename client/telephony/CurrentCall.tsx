/*
 * Draws the calls of a person: the current one in full, with names, companies, deals and a clock,
 * and those who wait as one line each. All of it is derived from the call objects handed in;
 * nothing is kept here. Names and known records link to their cards, while a number without any
 * match gets links to the forms for a new contact or company. Each call carries its own button to
 * hang up, so any of them can be ended on its own.
 */
import { Button } from '@mantine/core'
import { IconBuildingPlus, IconUserPlus } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { mayAddOwner } from 'client/staged/customers/customerColumns'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import { shownNumber } from 'model/platform/phones'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import type { OwnCall } from 'model/telephony/phoneMethods'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './CurrentCall.module.css'
import { callerName, numberName, partnersOf, stateLooks } from './callLook'
import { HangUp } from './HangUp'
import { useClock } from './useClock'

/**
 * The caller splits one list into these two, so a call must stand in just one of them; otherwise
 * it would be drawn twice.
 */
interface CallsProps {
  current: OwnCall
  waiting: readonly OwnCall[]
}

/** The panel stands on its lower edge: those who wait stand above, the newest on top, and move nothing that was there. */
export const Calls = ({ current, waiting }: CallsProps) => (
  <div className={styles.calls}>
    <CurrentCall call={current} />
    <ul className={styles.calls}>
      {waiting.map(call => (
        <WaitingCall key={call._id} call={call} />
      ))}
    </ul>
  </div>
)

/** Who is on the line, what the company knows of him, and the way out. */
const CurrentCall = observer(function CurrentCall({ call }: { call: OwnCall }) {
  const time = useClock(call.answeredAt)
  // The state is a key twice over: for the icon and look here, and for the text through t below. A
  // new state needs an entry in both.
  const { icon: Icon, look } = stateLooks[call.state]
  const { number } = call
  // These decide more than the names. With at least one partner the number takes the smaller
  // style, and the links for adding a record are left out; they need a number, no partner and a
  // caller who is not marked as known.
  const partners = partnersOf(call)
  // A call without a caller gives three empty lists and an undefined isKnown, so the lines below
  // drop out without checks of their own. The companies get their line only next to contacts.
  const { contacts = [], companies = [], leads = [], isKnown } = call.caller ?? {}
  return (
    <div id="phone-ph" className={`active-phone-call ${styles.call}`}>
      <p className={`${styles.state} ${styles[look]}`}>
        <span role="status">
          <Icon aria-hidden />
          {t(call.state)}
        </span>
        <span id="outgoingTimer" className={styles.time}>
          {time}
        </span>
      </p>
      <div className={styles.who}>
        {partners.map(({ id, name, path }) =>
          path ? (
            <Link key={id} className={styles.name} to={path}>
              {name}
            </Link>
          ) : (
            <span key={id} className={styles.name}>
              {name}
            </span>
          ),
        )}
        <span className={partners.length > 0 ? styles.number : styles.name}>{numberName(number)}</span>
        {isKnown && <span className={styles.number}>{t('telephony.knownCustomer')}</span>}
      </div>
      <dl className={styles.card}>
        {contacts.length > 0 && companies.length > 0 && (
          <Line label={t('menu.company')}>
            {companies.map(({ _id, companyname }) => (
              <Link key={_id} className="linkUnderline" to={recordKinds.company.path + _id}>
                <Ellipsis>{companyname}</Ellipsis>
              </Link>
            ))}
          </Line>
        )}
        {leads.length > 0 && (
          <Line label={t('recentOpenDeals')}>
            {leads.map(({ _id, leadname }) => (
              <Link key={_id} className="linkUnderline" to={recordKinds.deal.path + _id}>
                <Ellipsis>{leadname}</Ellipsis>
              </Link>
            ))}
          </Line>
        )}
      </dl>
      {partners.length === 0 && number && !isKnown && (
        <div className={styles.pair}>
          <AddLink kind="contact" number={number} icon={<IconUserPlus />}>
            {t('addContact')}
          </AddLink>
          <AddLink kind="company" number={number} icon={<IconBuildingPlus />}>
            {t('addCompany')}
          </AddLink>
        </div>
      )}
      <HangUp call={call} />
    </div>
  )
})

/** Somebody else on the line meanwhile. */
const WaitingCall = observer(function WaitingCall({ call }: { call: OwnCall }) {
  // There is no text for the state in this short line, so the icon carries it as its label for
  // screen readers.
  const { icon: Icon, look } = stateLooks[call.state]
  // Only the first partner can make the name a link. Without a partner, or with one who has no
  // path, the name stands as plain text.
  const [partner] = partnersOf(call)
  // Built once because both branches below show it, with or without the link around it.
  const name = <Ellipsis>{callerName(call)}</Ellipsis>
  return (
    <li className={styles.waiting}>
      <Icon aria-label={t(call.state)} className={styles[look]} />
      {partner?.path ? <Link to={partner.path}>{name}</Link> : name}
      <HangUp call={call} isIconOnly />
    </li>
  )
})

/**
 * A fragment and no element of its own, so that the term and its description stay direct children
 * of the list around them.
 */
const Line = ({ label, children }: { label: string; children: ReactNode }) => (
  <>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </>
)

/**
 * The kind picks both the form and the permission: whoever may not add such a record gets no
 * button at all. The number is passed as the call has it and is formatted inside.
 */
interface AddLinkProps {
  kind: CustomerKind
  number: string
  icon: ReactNode
  children: ReactNode
}

/** The form for a new record begins with the caller's number. */
const AddLink = observer(function AddLink({ kind, number, icon, children }: AddLinkProps) {
  // The number has to be encoded, because a bare plus sign in a query is commonly read as a space.
  // A shown number "+1 23" becomes "%2B1%2023" and arrives in the form unchanged.
  const to = `${recordKinds[kind].addPath}?phone=${encodeURIComponent(shownNumber(number))}`
  return (
    mayAddOwner(kind) && (
      <Button component={Link} to={to} variant="default" leftSection={icon}>
        {children}
      </Button>
    )
  )
})
