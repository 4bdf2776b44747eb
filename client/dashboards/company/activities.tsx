/*
 * Draws quarter-wide parts that count calls, notes, sent emails and sent messages for the period
 * and person of the page's filter. Activities asks for the last three and gives each to ByOwner,
 * which splits its count by the kind of record. Calls asks for its own figures and splits them by
 * status. Both end in Lines, which draws the title, the link and the list of counts.
 */
import { type Icon, IconMail, IconMessage, IconNote, IconPhone } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { type FoundFigures, useFigures } from 'client/record/figures/useFigures'
import { observer } from 'mobx-react-lite'
import styles from './activities.module.css'
import { Part, type PartOfPage, statisticsOf } from './Part'

/** How often people have talked with customers. */
export const Activities = observer(function Activities({ filter }: PartOfPage) {
  // Pipeline and currency are left out on purpose of the query: only the period and the person
  // narrow these counts.
  const { period, user } = filter
  const query = { dateInterval: period, user }
  const notes = useFigures('note_statistics', query)
  const emails = useFigures('email_statistics', { ...query, status: 'sent', groupOption: 'by_assignee' })
  const sms = useFigures('sms_statistics', { ...query, status: 'sent', groupOption: 'by_assignee' })
  return (
    <>
      {(can('calls', 'showAll') || can('calls', 'showOwn')) && <Calls filter={filter} />}
      <ByOwner title="dashboard.notes" icon={IconNote} found={notes} />
      <ByOwner
        title="dashboard.gonderilmisemail"
        icon={IconMail}
        found={emails}
        to={statisticsOf('email', 'emails', filter)}
      />
      <ByOwner
        title="dashboard.gonderilmisSms"
        icon={IconMessage}
        found={sms}
        to={statisticsOf('sms', 'sms', filter)}
      />
    </>
  )
})

/**
 * A component of its own, so that call figures are asked for only when it is drawn, that is, for
 * whoever may see calls. Hooks could not stand behind that condition in Activities.
 */
const Calls = observer(function Calls({ filter }: PartOfPage) {
  const query = { dateInterval: filter.period, user: filter.user }
  // The order is that of the names the counts are unpacked into below; change both together.
  const found = [
    useFigures('call_statistics', { ...query, status: 'incoming' }),
    useFigures('call_statistics', { ...query, status: 'outgoing' }),
    useFigures('call_statistics', { ...query, status: 'missed' }),
  ] as const
  const [incoming, outgoing, missed] = found.map(({ answer }) => answer?.count)
  // Stays undefined until a first document is there, and the line for the queue is then left out.
  // A count of 0 is a known number and gets its line.
  const waiting = useSubscription('totalQueueCallersCount', filter.user).docs[0]?.count
  return (
    <Lines
      title="dashboard.calls"
      icon={IconPhone}
      to={statisticsOf('call', 'calls', filter)}
      found={found}
      lines={[
        ['statistics.incoming', incoming],
        ['statistics.outgoing', outgoing],
        ['statistics.missed', missed],
        ...(waiting === undefined ? [] : [['callsInQueue', waiting] as const]),
      ]}
    />
  )
})

interface ByOwnerProps {
  title: TextKey
  icon: Icon
  found: FoundFigures
  to?: string
}

/** What was done, by the kind of record that it was about. */
const ByOwner = observer(function ByOwner({ found, ...part }: ByOwnerProps) {
  const { answer } = found
  // Undefined while there is no answer, but 0 when the answer has no group of that kind, so a
  // blank and a zero stay different things.
  const of = (kind: string) => answer && (answer.groups.find(({ id }) => id === kind)?.count ?? 0)
  // What these three leave of the total becomes the last line: of 10 notes with 4, 3 and 1 here, 2
  // are others. The assertions there hold because all three are numbers as soon as there is an
  // answer.
  const [contact, company, deal] = [of('contact'), of('company'), of('deal')]
  return (
    <Lines
      {...part}
      found={[found]}
      lines={[
        ['menu.contact', contact],
        ['profile.company', company],
        ['menu.lead', deal],
        ['statistics.other', answer && answer.count - contact! - company! - deal!],
      ]}
    />
  )
})

interface LinesProps extends Omit<ByOwnerProps, 'found'> {
  found: readonly FoundFigures[]
  /**
   * The text also serves as the React key, so no two lines of a part may share one.
   */
  lines: readonly (readonly [text: TextKey, count: number | undefined])[]
}

/**
 * A line whose count is undefined keeps its name and leaves the number blank; the check is against
 * undefined, so 0 is written out.
 */
const Lines = observer(function Lines({ title, icon: Icon, to, found, lines }: LinesProps) {
  return (
    <Part
      title={
        <>
          <Icon aria-hidden /> {t(title)}
        </>
      }
      to={to}
      width="quarter"
      isBusy={isBusy(...found)}
    >
      <Answered found={found}>
        <dl className={styles.lines}>
          {lines.map(([text, count]) => (
            <div key={text}>
              <dt>{t(text)}</dt>
              <dd>{count !== undefined && numberText(count)}</dd>
            </div>
          ))}
        </dl>
      </Answered>
    </Part>
  )
})
