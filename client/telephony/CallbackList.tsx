/*
 * Lists the requests for a call back, for those who may see them. The search, a linked request and
 * the filter for today together decide what the subscription asks for, and NumberListPage draws
 * the result as a table or as items for a phone. The filter is remembered in the browser, while
 * the online switch belongs to the person's own entry in the callback settings and is saved on the
 * server.
 */
import { Button, Switch } from '@mantine/core'
import { IconCalendar } from '@tabler/icons-react'
import { currentUser, isRoot } from 'client/platform/account'
import { Tenants } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { currentRights } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { textCell } from 'client/record/list/cells'
import type { ListColumn } from 'client/record/list/ListTable'
import { SiteLink, siteText } from 'client/record/SiteLink'
import { type Attach, customerColumns } from 'client/staged/customers/customerColumns'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import { canSeeCallbacks, responsibleForCallback } from 'model/accounts/userHelpers'
import { getReadableDateTime, showDate } from 'model/platform/dates'
import type { CallbackRow, CallbackSearch } from 'model/telephony/callbackMethods'
import { Call_History_Limit } from 'model/telephony/callHistory'
import { useState } from 'react'
import styles from './CallbackList.module.css'
import { callbackSearch } from './callbackSearch'
import { NumberListPage, useLedSearch } from './NumberListPage'
import { numberColumn, phoneItemOf } from './numberCells'
import { OutcomePill, Resolution } from './Resolution'

export const CallbackList = observer(function CallbackList() {
  return canSeeCallbacks(currentUser()!, currentRights(), Tenants.findOne()) ? <Requests /> : <AppNotFound />
})

const todayKey = 'callbackTodayFilter'
/**
 * Shared by the page and the number column, so both agree on which requests are unseen.
 */
const isNew = ({ seen }: CallbackRow) => !seen

/** Visitors of the company's site who want to be called. */
const Requests = observer(function Requests() {
  const { search, linked } = useLedSearch(callbackSearch, 'id')
  // Only the stored text "false" turns the filter off, so a browser that has stored nothing starts
  // with today's requests. Storage is read on the first render only.
  const [isToday, setToday] = useState(() => localStorage.getItem(todayKey) !== 'false')
  const searchQuery = (search.criteria ?? {}) as CallbackSearch
  // Whoever asks for certain days means those.
  const hasDays = !!searchQuery.callDate || !!searchQuery.createdAt
  // Searching by days suspends the filter without changing the stored choice. With isToday true
  // and a callDate given, the subscription gets today: false; once the days are cleared it gets
  // true again.
  const isOfToday = isToday && !hasDays
  const requests = useSubscription('callbackHistory', {
    searchQuery,
    pageNum: search.page,
    limit: Call_History_Limit,
    callId: linked,
    today: isOfToday,
  })
  const { save } = useSave()
  const isPhone = useWidth() === 'narrow'

  function turnToday() {
    // Storage and state both take the opposite of the value of this render, so they cannot drift
    // apart: true stores "false" and sets false.
    localStorage.setItem(todayKey, String(!isToday))
    setToday(!isToday)
    // The other list may have fewer pages, so staying on a later page could show nothing.
    search.turnTo(1)
  }
  // A linked request disables the filter button and withholds the text about an empty day, since
  // the list is then about that one request. The hint about missing settings offers a page to go
  // to only to those for whom isRoot holds.
  return (
    <NumberListPage<CallbackRow>
      title={t('callbackRequest')}
      search={search}
      rows={requests}
      columns={columns}
      isNew={isNew}
      phoneItem={requestItem}
      actions={<OnlineSwitch />}
      tools={
        <Button
          id="todayRequests"
          variant={isOfToday ? 'light' : 'subtle'}
          color={isOfToday ? undefined : 'gray'}
          aria-pressed={isOfToday}
          disabled={hasDays || !!linked}
          // Without an icon, its word stays where room is short: it says why the list is so short.
          leftSection={!isPhone && <IconCalendar />}
          onClick={turnToday}
        >
          {t('todayRequests')}
        </Button>
      }
      nothing={isOfToday && !linked && t('nothingToday')}
      missing={
        !Tenants.findOne()?.callbackSettings && {
          text: t('callbackNotSetUp'),
          page: isRoot() && '/callbackSettings',
        }
      }
      onRead={ids => void save('callback.seen', [ids])}
    />
  )
})

/** Whether the person takes requests for a call at once; only for those who answer them. */
const OnlineSwitch = observer(function OnlineSwitch() {
  // Nothing is drawn for somebody without an entry of their own among those who answer.
  const own = responsibleForCallback(currentUser()!, Tenants.findOne())
  const { busy, save } = useSave()
  if (!own) return null
  // The position follows own.online and not a state of this component, so it shows the stored
  // value also when a save fails. While a save is running the switch is disabled, which keeps a
  // second change from overtaking the first.
  return (
    <Switch
      id="onlineStatus"
      className={styles.online}
      label={t('online')}
      labelPosition="left"
      title={t('acceptCallNowRequests')}
      color="green"
      checked={!!own.online}
      disabled={busy}
      onChange={({ currentTarget: { checked } }) => void save('change.callbackSettingsOnline', [checked])}
    />
  )
})

/**
 * A function and not a fixed list, because the customer columns need the page's attach. The titles
 * are translated at each call for the same reason that they cannot be constants: they depend on
 * the language.
 */
const columns = (attach: Attach): ListColumn<CallbackRow>[] => [
  numberColumn<CallbackRow>(isNew),
  ...customerColumns(attach),
  { key: 'name', title: t('name'), width: 130, cell: ({ name }) => textCell(name) },
  { key: 'callDate', title: t('callDateTime'), width: 170, cell: wantedCell },
  { key: 'location', title: t('requestPage'), width: 150, cell: pageCell },
  { key: 'userIp', title: t('userIp'), width: 110, cell: ({ userIp }) => textCell(userIp) },
  {
    key: 'createdAt',
    title: t('contact.createdAt'),
    width: 170,
    cell: ({ createdAt }) => textCell(getReadableDateTime(createdAt, language.ofDates)),
  },
  { key: 'resolution', title: t('callStatus'), width: 150, cell: row => <Resolution {...row} /> },
]

function wantedCell({ now, callDate, resolution }: CallbackRow) {
  // A wish for a call at once wins over a date. The attribute data-waits exists only while there
  // is no resolution: undefined makes React leave it out, whereas false would be written as the
  // text "false" and still match a selector for the attribute.
  if (now)
    return (
      <span className={styles.now} data-waits={!resolution || undefined}>
        {t('now')}
      </span>
    )
  // A request without a date gives undefined here, which leaves the cell empty.
  return callDate && textCell(getReadableDateTime(callDate.date, language.ofDates))
}

/**
 * The link receives the address as it was stored, while siteText supplies the wording that is
 * shown and shortened.
 */
const pageCell = ({ location }: CallbackRow) =>
  location && (
    <SiteLink typed={location} className={styles.page}>
      <Ellipsis>{siteText(location)}</Ellipsis>
    </SiteLink>
  )

/**
 * Builds the item for narrow screens from the shared phone item and puts the outcome in the place
 * of its date. Without a resolution, date is set to that empty value and still overrides whatever
 * phoneItemOf gave.
 */
const requestItem = (request: CallbackRow) => {
  const { now, callDate, resolution, name } = request
  const wanted = now ? t('now') : showDate(callDate?.date, 'DD.MM HH:mm')
  // Joins only the parts that exist: "Anna" and "05.03 14:30" give "Anna · 05.03 14:30", while a
  // missing first part gives the time alone, without a separator.
  const about = (other?: string | false) => [other, wanted].filter(Boolean).join(' · ')
  // Its outcome is noted where the request is open.
  return {
    ...phoneItemOf(request, request.createdAt, about, name),
    date: resolution && <OutcomePill resolution={resolution} />,
  }
}
