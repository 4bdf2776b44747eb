/*
 * Shows the activity feed of the company with two filters, a range of days and a person. The range
 * is held twice, as it is typed and as it was last valid. Only the valid one reaches ActivityFeed,
 * as one text with " - " between the two days, while a chosen person takes effect at once.
 */
import { Users } from 'client/platform/collections'
import { language, t } from 'client/platform/texts'
import { DateRangeField } from 'client/ui/DateRangeField'
import { dateText, isWrongDate } from 'client/ui/dateText'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { dateRangePresets, type Period } from 'model/platform/dates'
import { useState } from 'react'
import { ActivityFeed } from './feed/ActivityFeed'
import feed from './feed/ActivityFeed.module.css'
import styles from './JournalPage.module.css'

/** Days as they are typed. */
type Days = [start: string, end: string]

/**
 * The cast relies on a preset with the key "thisMonth"; without one, taking start and end from
 * undefined would throw.
 */
function thisMonth(): Days {
  const { start, end } = dateRangePresets(language.ofDates).find(({ key }) => key === 'thisMonth') as Period
  return [dateText(start), dateText(end)]
}

/** What everybody in the company did, in a time and by one person if wanted. */
export const JournalPage = observer(function JournalPage() {
  const [typed, setTyped] = useState(thisMonth)
  const [days, setDays] = useState(typed)
  // "none" means that nobody is chosen. The feed gets this word as it is, not an empty value.
  const [user, setUser] = useState('none')
  const people = Users.find({}, { sort: { 'profile.lastname': 1, 'profile.firstname': 1 } })
  return (
    <Page
      title={t('_journal')}
      className={`block_journal ${feed.page}`}
      tools={
        <div className={`block_filter_journal ${styles.filters}`}>
          <div className="filter_journal" title={t('addon.vaxt_interval')}>
            <DateRangeField
              id="search-daterange"
              value={typed}
              onChange={range => {
                // Runs for wrong days too, or the field would drop what is half typed. With a
                // valid start and an unfinished end, typed changes and days keeps the former pair.
                setTyped(range)
                // The list stays while somebody is still typing.
                if (!range.some(isWrongDate)) setDays(range)
              }}
            />
          </div>
          <SelectField
            id="userActions"
            className="filter_journal"
            aria-label={t('addon.istifadeci')}
            title={t('addon.istifadeci')}
            value={user}
            onChange={setUser}
            prompt={{ value: 'none', label: t('dashboard.istifadeci_sec') }}
            choices={people.map(({ _id, profile }) => ({
              value: _id,
              label: `${profile.lastname} ${profile.firstname}`,
            }))}
          />
        </div>
      }
    >
      <Panel isFlush>
        <ActivityFeed user={user} period={days.join(' - ')} />
      </Panel>
    </Page>
  )
})
