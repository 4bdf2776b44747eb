/*
 * Builds the columns for lists of calls, in one order for the whole history and a shorter one for
 * a record's card, and the item that stands for a call on a phone. The columns come from
 * functions, so texts and rights are read when a list is built and not when the module loads. The
 * extension and user columns find colleagues through one computed map from numbers to user ids.
 */
import { VisuallyHidden } from '@mantine/core'
import { type Icon, IconPhoneCall, IconPhoneIncoming, IconPhoneOutgoing } from '@tabler/icons-react'
import { SipSettings, Users } from 'client/platform/collections'
import { isPhoneApp } from 'client/platform/device'
import { can, currentRights } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { textCell } from 'client/record/list/cells'
import type { ListColumn } from 'client/record/list/ListTable'
import type { PhoneItem } from 'client/record/list/PhoneList'
import { personName } from 'client/record/names'
import { PersonAvatar, PersonLink } from 'client/record/people'
import { type Attach, customerColumns, linksTo } from 'client/staged/customers/customerColumns'
import { computed } from 'mobx'
import { canSeeRecording } from 'model/accounts/userHelpers'
import { getReadableDateTime } from 'model/platform/dates'
import { durationText } from 'model/platform/durations'
import { phoneKey } from 'model/platform/phones'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import type { CallRow } from 'model/telephony/callHistory'
import { type CallStatus, isUnreadCall } from 'model/telephony/telephony'
import styles from './callColumns.module.css'
import { directionKey, numberName } from './callLook'
import { numberColumn, phoneItemOf } from './numberCells'
import { RecordingButtons } from './RecordingButtons'

/**
 * Columns that depend on rights are spread in as arrays of one or none, so a missing right leaves
 * no gap.
 */
export const callColumns = (attach: Attach): ListColumn<CallRow>[] => [
  numberColumn<CallRow>(isUnreadCall),
  ...customerColumns(attach),
  ...(can('deals', 'show') ? [dealsColumn()] : []),
  ...columnsOfCall(),
  ...recordingColumn(),
  { key: 'user', title: t('user'), width: 150, cell: colleagueCell },
]

/** A card says already whose calls they are, and has less room: what can be heard comes before the rest. */
export const callColumnsOnCard = (kind: OwnerKind): ListColumn<CallRow>[] => [
  numberColumn<CallRow>(isUnreadCall),
  ...recordingColumn(),
  ...customerColumns(undefined, kind === 'contact' ? [] : ['contact']),
  ...columnsOfCall(),
]

/**
 * Shared by both lists, which differ in what they put before and after these columns.
 */
const columnsOfCall = (): ListColumn<CallRow>[] => [
  { key: 'callDuration', title: t('callDuration'), width: 90, cell: row => textCell(lengthOf(row)) },
  { key: 'callStatus', title: t('callDirection'), width: 110, cell: row => <Direction {...row} isNamed /> },
  { key: 'disposition', title: t('callStatus'), width: 110, cell: row => <Outcome {...row} /> },
  { key: 'extension', title: t('telephony.extension'), width: 90, cell: extensionCell },
  { key: 'createdAt', title: t('contact.createdAt'), width: 170, cell: row => textCell(momentOf(row)) },
]

const dealsColumn = (): ListColumn<CallRow> => ({
  key: 'leads',
  title: t('recentOpenDeals'),
  width: 160,
  // One link for each deal, its path made from the kind's path and the id.
  cell: ({ leads }) =>
    linksTo(leads.map(({ _id, leadname }) => ({ path: recordKinds.deal.path + _id, name: leadname }))),
})

/**
 * An array even for one column: without the right, or in the phone app, it is empty and both
 * callers can spread it without asking.
 */
const recordingColumn = (): ListColumn<CallRow>[] =>
  canSeeRecording(currentRights()) && !isPhoneApp()
    ? [
        {
          key: 'recordFile',
          title: t('recordFile'),
          width: 110,
          // numberName has a text for a withheld number too, so the buttons' labels always name
          // somebody.
          cell: ({ _id, number, hasRecording }) => (
            <RecordingButtons callId={_id} partner={numberName(number)} hasRecording={hasRecording} />
          ),
        },
      ]
    : []

const momentOf = ({ createdAt }: CallRow) => getReadableDateTime(createdAt, language.ofDates)

/** A call that nobody answered has none. */
const lengthOf = ({ callDuration, disposition }: CallRow) =>
  callDuration > 0 || (callDuration === 0 && disposition === 'answered') ? durationText(callDuration) : ''

/**
 * Partial, since a call can have another status; Direction then takes the plain phone icon.
 */
const directions: Partial<Record<CallStatus, Icon>> = { incoming: IconPhoneIncoming, outgoing: IconPhoneOutgoing }

/**
 * In a column the direction is written beside the icon. In a phone item the icon stands alone and
 * the text is there for screen readers. A call without a status draws nothing.
 */
function Direction({ callStatus, isNamed = false }: Pick<CallRow, 'callStatus'> & { isNamed?: boolean }) {
  if (!callStatus) return null
  const Picture = directions[callStatus] ?? IconPhoneCall
  return (
    <span className={styles.direction}>
      <Picture size={isNamed ? 16 : 14} aria-hidden />
      {isNamed ? t(directionKey(callStatus)) : <VisuallyHidden>{t(directionKey(callStatus))}</VisuallyHidden>}
    </span>
  )
}

/**
 * Typed wider than its values so that includes accepts any disposition, also an undefined one.
 */
const failures: readonly (string | undefined)[] = ['noAnswer', 'failed', 'congestion']

/**
 * For an undefined value React leaves the attribute out, so a style can go by its mere presence.
 * On a phone this takes the place of an empty length: 0 seconds with "noAnswer" shows the outcome,
 * 0 seconds with "answered" shows the duration.
 */
const Outcome = ({ disposition }: Pick<CallRow, 'disposition'>) =>
  disposition && (
    <span data-failed={failures.includes(disposition) || undefined} className={styles.outcome}>
      {t(disposition)}
    </span>
  )

/** A call on a phone. */
export const callItem = (call: CallRow): PhoneItem =>
  phoneItemOf(call, call.createdAt, other => (
    <>
      <Direction {...call} /> {lengthOf(call) || <Outcome {...call} />}
      {other && ` · ${other}`}
    </>
  ))

/** Who has an extension or a mobile phone. Made once for all rows: to compare numbers as people write them takes long. */
const colleagues = computed(() => {
  // Read inside the computed, so that changed settings lead to a new map. Without settings, the
  // users' own mobile numbers remain.
  const identities = SipSettings.findOne()?.identities ?? []
  // An identity with username "101" and a mobile number gives two entries for the same user.
  // Identities come last, and in a Map the later entry wins, so they prevail over a mobile number
  // from a profile.
  const numbers = [
    ...Users.find().map(({ _id, profile }) => [phoneKey(profile.mobile), _id] as const),
    ...identities.flatMap(({ userId, username, mobile }) =>
      userId ? [username, phoneKey(mobile)].map(number => [number, userId] as const) : [],
    ),
  ]
  // Empty numbers have to go: otherwise a call without a number could be matched to somebody who
  // has none either.
  return new Map(numbers.filter(([number]) => number))
})

/**
 * Looks for the number as it stands first, which finds an extension such as "101", and then for
 * its key, which finds a mobile number written in another way.
 */
const colleagueAt = (number = '') => colleagues.get().get(number) ?? colleagues.get().get(phoneKey(number))

function extensionCell({ userId, userNumber }: CallRow) {
  // The user noted in the call counts for more than a match by number, since an extension may have
  // passed to somebody else.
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

/**
 * The other end of the call: the cell stays empty unless that number belongs to a colleague.
 */
function colleagueCell({ number }: CallRow) {
  const colleague = colleagueAt(number)
  return colleague && <PersonLink id={colleague} className={styles.colleague} />
}
