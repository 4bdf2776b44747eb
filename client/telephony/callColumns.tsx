import { VisuallyHidden } from '@mantine/core'
import { type Icon, IconPhoneCall, IconPhoneIncoming, IconPhoneOutgoing } from '@tabler/icons-react'
import { SipSettings, Users } from 'client/platform/collections'
import { isPhoneApp } from 'client/platform/device'
import { can, currentRights } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { textCell } from 'client/record/list/cells'
import type { ListColumn } from 'client/record/list/ListTable'
import { personName } from 'client/record/names'
import { PersonAvatar, PersonLink } from 'client/record/people'
import { canSeeRecording } from 'model/accounts/userHelpers'
import { getReadableDateTime } from 'model/platform/dates'
import { samePhone, shownNumber } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
import type { CallRow } from 'model/telephony/callHistory'
import { type CallStatus, callDurationText, isUnreadCall } from 'model/telephony/telephony'
import styles from './callColumns.module.css'
import { type Attach, customerColumns, linksTo, numberColumn } from './numberCells'
import { RecordingButtons } from './RecordingButtons'

interface CallColumns {
  /** A card says already whose calls they are, and has no room for more. */
  isOnCard?: boolean
  attach?: Attach
}

export const callColumns = ({ isOnCard = false, attach }: CallColumns): ListColumn<CallRow>[] => [
  numberColumn<CallRow>(isUnreadCall),
  ...(isOnCard ? [] : customerColumns(attach)),
  ...(!isOnCard && can('deals', 'show') ? [dealsColumn()] : []),
  { key: 'callDuration', title: t('callDuration'), width: 90, cell: row => textCell(lengthOf(row)) },
  { key: 'callStatus', title: t('callDirection'), width: 110, cell: row => <Direction {...row} isNamed /> },
  { key: 'disposition', title: t('callStatus'), width: 110, cell: row => <Outcome {...row} /> },
  { key: 'extension', title: t('extension'), width: 90, cell: extensionCell },
  { key: 'createdAt', title: t('contact.createdAt'), width: 170, cell: row => textCell(momentOf(row)) },
  ...(canSeeRecording(currentRights()) && !isPhoneApp() ? [recordingColumn()] : []),
  ...(isOnCard ? [] : [{ key: 'user', title: t('user'), width: 150, cell: colleagueCell }]),
]

const dealsColumn = (): ListColumn<CallRow> => ({
  key: 'leads',
  title: t('recentOpenDeals'),
  width: 160,
  cell: ({ leads }) =>
    linksTo(leads.map(({ _id, leadname }) => ({ path: recordKinds.deal.path + _id, name: leadname }))),
})

const recordingColumn = (): ListColumn<CallRow> => ({
  key: 'recordFile',
  title: t('recordFile'),
  width: 110,
  cell: ({ _id, number, hasRecording }) => (
    <RecordingButtons id={_id} name={shownNumber(number)} hasRecording={hasRecording} />
  ),
})

const momentOf = ({ createdAt }: CallRow) => getReadableDateTime(createdAt, language.ofDates)

/** A call that nobody answered has none. */
export const lengthOf = ({ callDuration, disposition }: CallRow) =>
  disposition === 'answered' || callDuration > 0 ? callDurationText(callDuration) : ''

const directions: Partial<Record<CallStatus, Icon>> = { incoming: IconPhoneIncoming, outgoing: IconPhoneOutgoing }

export function Direction({ callStatus, isNamed = false }: Pick<CallRow, 'callStatus'> & { isNamed?: boolean }) {
  if (!callStatus) return null
  const Picture = directions[callStatus] ?? IconPhoneCall
  return (
    <span className={styles.direction}>
      <Picture size={isNamed ? 16 : 14} stroke={1.75} aria-hidden />
      {isNamed ? t(callStatus) : <VisuallyHidden>{t(callStatus)}</VisuallyHidden>}
    </span>
  )
}

const failures: readonly (string | undefined)[] = ['noAnswer', 'failed', 'congestion']

export const Outcome = ({ disposition }: Pick<CallRow, 'disposition'>) =>
  disposition && (
    <span data-failed={failures.includes(disposition) || undefined} className={styles.outcome}>
      {t(disposition)}
    </span>
  )

/** How a call went, in the second line of an item on a phone. */
export const CallLine = ({ call, other }: { call: CallRow; other?: string }) => (
  <>
    <Direction {...call} /> {lengthOf(call) || <Outcome {...call} />}
    {other && ` · ${other}`}
  </>
)

/** Whose extension or mobile phone it is. */
function colleagueAt(number = ''): string | undefined {
  const identities = SipSettings.findOne()?.identities ?? []
  const isOf = ({ username, mobile }: { username: string; mobile?: string }) =>
    username === number || samePhone(mobile, number)
  return identities.find(isOf)?.userId ?? Users.find().find(({ profile }) => samePhone(profile.mobile, number))?._id
}

function extensionCell({ userId, userNumber }: CallRow) {
  const person = userId ?? colleagueAt(userNumber)
  return (
    <span className={styles.extension}>
      {userNumber}
      {person && (
        <>
          <PersonAvatar id={person} />
          <VisuallyHidden>{personName(person)}</VisuallyHidden>
        </>
      )}
    </span>
  )
}

function colleagueCell({ number }: CallRow) {
  const colleague = colleagueAt(number)
  return colleague && <PersonLink id={colleague} className={styles.colleague} />
}
