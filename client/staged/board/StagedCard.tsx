/*
 * Draws the content of one card: its name and days in the stage, its customers, tags, amounts,
 * chance, task marks and the person responsible. Parts without data are left out, so a sparse card
 * stays short. The link with the name comes first in the markup because the board focuses the
 * first link of a card. Links are not draggable themselves, since the browser would otherwise drag
 * the link instead of the card.
 */
import { now } from 'client/platform/clock'
import { SipSettings } from 'client/platform/collections'
import { amountText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { NumberLink } from 'client/record/PhoneLink'
import { Portrait } from 'client/record/people'
import { observer } from 'mobx-react-lite'
import { nameOf, recordKinds, type StagedKind } from 'model/record/recordKinds'
import type { BoardCard } from 'model/staged/rows'
import { daysBetween } from 'model/staged/staged'
import type { ReactNode } from 'react'
import styles from './StagedCard.module.css'

interface StagedCardProps {
  kind: StagedKind
  card: BoardCard
  currencyName: string
  /** What only this kind has. */
  children?: ReactNode
}

/** So many days in one stage are told in another colour. */
const manyDays = 30

/** A deal or a project on a board. There may be a thousand, so it is made of plain elements; the board follows its links. */
export const StagedCard = observer(function StagedCard({ kind, card, currencyName, children }: StagedCardProps) {
  const { _id, since, contacts, contactId, contactPhone, company, companyId, companyPhone } = card
  // `budget` and `percent` get no default on purpose: a budget of 0 is still shown and only an
  // undefined one is left out, whereas a chance of 0 is hidden like a missing one.
  const { budget, debt = 0, percent, tagIds = [], responsibleUser, responsibleUserId = '' } = card
  const { path } = recordKinds[kind]
  // Stays undefined without `since`, which hides the label; 0 days are shown. The other colour
  // starts above the limit, so 30 days are plain and 31 are marked.
  const days = since && daysBetween(since, now())
  // Calls are made from here only where the company has telephony.
  const canCall = !!SipSettings.findOne()
  // Paths are put together even where an id is missing; the filter by name then drops such an
  // entry if it has no name either. With neither name the whole paragraph is left out.
  const customers = [
    { name: company, path: recordKinds.company.path + companyId, phone: companyPhone },
    { name: contacts, path: recordKinds.contact.path + contactId, phone: contactPhone },
  ].filter(({ name }) => name)
  return (
    <>
      <div className={styles.top}>
        <a href={path + _id} className={`name_lead ${styles.name}`} draggable={false}>
          {nameOf(kind, card)}
        </a>
        {days !== undefined && (
          <span className={styles.days} data-long={days > manyDays || undefined} title={t('board.inStage')}>
            {t('day', { count: days })}
          </span>
        )}
      </div>
      {customers.length > 0 && (
        <p className={`p_lead ${styles.customers}`}>
          {customers.map(({ name, path, phone }) => (
            <span key={path}>
              <a href={path} draggable={false}>
                {name}
              </a>
              {canCall && phone && <NumberLink number={phone} />}
            </span>
          ))}
        </p>
      )}
      {children}
      {tagIds.length > 0 && (
        <p className={`p_lead ${styles.tags}`} title={tagIds.join(', ')}>
          {tagIds.map(name => (
            <span key={name}>{name}</span>
          ))}
        </p>
      )}
      <div className={styles.bottom}>
        <span className={styles.amounts}>
          {budget !== undefined && <span className={styles.budget}>{`${amountText(budget)} ${currencyName}`}</span>}
          {debt > 0 && <span className={styles.debt}>{`${t('debt')}: ${amountText(debt)} ${currencyName}`}</span>}
        </span>
        {!!percent && (
          <span className={styles.chance} style={{ backgroundSize: `${percent}% 2px, 100% 2px` }}>{`${percent}%`}</span>
        )}
        {card.tasks && taskMarks(card.tasks)}
        {responsibleUser && <Portrait id={responsibleUserId} name={responsibleUser} />}
      </div>
    </>
  )
})

/**
 * The keys serve twice: as `data-state` for the styles and to look up the text of the title.
 */
const marks = { late: 'hasLateUndoneTask', open: 'hasUndoneTask', none: 'lead.task_yoxdu' } as const

/** Three shapes, so that nobody has to tell them by colour. */
function taskMarks(tasks: Date[]) {
  // A task due at this very moment counts as open, not late.
  const isLate = tasks.some(date => date.getTime() < now())
  const isOpen = tasks.some(date => date.getTime() >= now())
  // Late and open can stand side by side: one task from yesterday and one for tomorrow give both
  // marks. An empty list gives only `none`, while a card without `tasks` never gets here.
  const shown = [isLate && 'late', isOpen && 'open', tasks.length === 0 && 'none'] as const
  // Entries that are `false` pass through the map, and React draws nothing for them.
  return shown.map(
    mark => mark && <span key={mark} className={styles.task} data-state={mark} role="img" title={t(marks[mark])} />,
  )
}
