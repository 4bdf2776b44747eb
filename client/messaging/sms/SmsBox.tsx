/*
 * Lists the company's sent SMS page by page, with a search, and opens the whole text of one in a
 * dialog. The search object holds the criteria and the page number, and both go into the
 * subscription, so a new search or a turned page asks for other rows. The same columns serve the
 * table and, on a narrow screen, the facts inside the dialog. A user without SMS gets the
 * not-found page before anything is subscribed to.
 */
import { UnstyledButton } from '@mantine/core'
import { currentUser, isRoot } from 'client/platform/account'
import { now } from 'client/platform/clock'
import { Tenants } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { language, t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { textCell } from 'client/record/list/cells'
import { type ListColumn, ListTable } from 'client/record/list/ListTable'
import { openListSearch } from 'client/record/list/listSearch'
import { NothingCame } from 'client/record/list/NothingCame'
import { PageSteps } from 'client/record/list/PageSteps'
import { RowFacts } from 'client/record/list/RowFacts'
import { personName } from 'client/record/names'
import { PersonLink, Portrait } from 'client/record/people'
import { SearchTool } from 'client/record/search/SearchTool'
import { customerColumns, customersOf } from 'client/staged/customers/customerColumns'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Dialog } from 'client/ui/Dialog'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { smsActive } from 'model/accounts/userHelpers'
import { Sms_History_Limit, type SmsHistoryRow, type SmsSearch } from 'model/messaging/smsMethods'
import { getReadableDateTime, shortMoment } from 'model/platform/dates'
import { shownPage } from 'model/platform/pages'
import { useState } from 'react'
import { useNavigationType } from 'react-router'
import styles from './SmsBox.module.css'
import { SmsState } from './SmsState'
import { smsSearch } from './smsSearch'

/**
 * The check stands outside `History`, so that its hooks, the subscription among them, run only for
 * a user who passes. The `!` relies on somebody being signed in.
 */
export const SmsBox = observer(function SmsBox() {
  return smsActive(currentUser()!) ? <History /> : <AppNotFound />
})

const momentOf = ({ createdAt }: SmsHistoryRow) => getReadableDateTime(createdAt, language.ofDates)

/** Every SMS that the company has sent, the newest first. */
const History = observer(function History() {
  // React Router reports 'POP' for the back and forward buttons, and for the first load of the
  // page too.
  const isStepBack = useNavigationType() === 'POP'
  // The initializer runs once per mount, so later renders keep the same search object;
  // `isStepBack` counts only at that moment.
  const [search] = useState(() => openListSearch(smsSearch, isStepBack))
  // Without criteria the query is an empty object, not null.
  const searchQuery = (search.criteria ?? {}) as SmsSearch
  const found = useSubscription('smsHistory', { searchQuery, pageNum: search.page })
  const { ready, isChanging, error, keepStill } = found
  const { rows: docs, hasNext } = shownPage(found.docs, Sms_History_Limit)
  const isPhone = useWidth() === 'narrow'
  // One opened row at a time, shared by the "more" button in the table and the tap on a phone
  // item.
  const { opened, open } = useOpened<SmsHistoryRow>()

  // Built inside the render because the cells call `open`. `RowFacts` gets the same list without
  // the key 'text', as the dialog already shows the text above it; renaming that key means
  // changing it there too.
  const columns: ListColumn<SmsHistoryRow>[] = [
    { key: 'number', title: t('number'), width: 150, isName: true, cell: ({ number }) => textCell(number) },
    ...customerColumns(),
    {
      key: 'text',
      title: t('message'),
      width: 300,
      cell: row => <ShortText text={row.text} onMore={() => open('show', row)} />,
    },
    { key: 'result', title: t('smsStatus'), width: 150, cell: ({ result }) => <SmsState result={result} /> },
    {
      key: 'user',
      title: t('user'),
      width: 180,
      // A row holds just the id of its sender; portrait, name and link are all looked up from it.
      cell: ({ userId }) => (
        <span className={styles.person}>
          <Portrait id={userId} name={personName(userId)} />
          <PersonLink id={userId} />
        </span>
      ),
    },
    { key: 'createdAt', title: t('contact.createdAt'), width: 180, cell: row => textCell(momentOf(row)) },
  ]
  return (
    <Page
      form="table"
      title={t('smsHistory')}
      tools={<SearchTool search={search} formId="searchMessages" />}
      foot={<PageSteps page={search.page} hasNext={hasNext} onTurn={next => search.turnTo(next)} />}
    >
      <ListTable
        columns={columns}
        rows={{ docs, ready, isChanging, error, keepStill }}
        search={search}
        phoneItem={row => {
          const { number, text, result, createdAt, isKnown } = row
          // An SMS may belong to several customers or to none; the phone item names the first, and
          // `customer` is undefined for an empty list.
          const [customer] = customersOf(row)
          // The title falls back from the customer's name to the number, then to a general word.
          // With no customer, an empty number and `isKnown` set, it reads as the text of
          // 'telephony.knownCustomer'; without `isKnown`, as that of 'message'. The `||` matters
          // here, as `??` would let an empty number through as an empty title.
          return {
            title: customer?.name ?? (number || t(isKnown ? 'telephony.knownCustomer' : 'message')),
            about: text,
            amount: <time className={styles.time}>{shortMoment(createdAt, now())}</time>,
            date: <SmsState result={result} isShort />,
            open: () => open('show', row),
          }
        }}
        empty={
          <NothingCame
            isSearched={search.isNarrowed}
            missing={
              !Tenants.findOne()?.smsSettings && {
                text: t('sms.notConnected'),
                page: isRoot() && '/smssettings',
              }
            }
          />
        }
      />
      {opened && (
        <Dialog {...opened.dialog} id="smsTextModal" title={t('message')}>
          <p className={styles.text}>{opened.entry?.text}</p>
          {isPhone && opened.entry && <RowFacts row={opened.entry} columns={columns} without={['text']} />}
        </Dialog>
      )}
    </Page>
  )
})

/**
 * Counted in characters of the string, without the dots and the button that follow.
 */
const longestShown = 36

/** The beginning of a long text, and a way to the whole. */
const ShortText = observer(function ShortText({ text, onMore }: { text: string; onMore(): void }) {
  // A text of exactly 36 characters is shown whole; one of 37 shows its first 36 and the button.
  if (text.length <= longestShown) return textCell(text)
  return (
    <span className={styles.cut}>
      <span>{text.slice(0, longestShown)}</span>
      <UnstyledButton className={styles.more} onClick={onMore}>
        ... {t('moreText')}
      </UnstyledButton>
    </span>
  )
})
