import { now } from 'client/platform/clock'
import { language } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { displayFromNow, displayTableDateTime } from 'model/platform/dates'

/** "2 hours ago", and goes on counting while the page stays open. The tooltip has the exact time. */
export const TimeAgo = observer(function TimeAgo({ date }: { date: Date }) {
  // The device's clock may be behind that of the back-end, but nothing has happened in the future.
  const past = new Date(Math.min(date.getTime(), now()))
  return (
    <time dateTime={date.toISOString()} title={displayTableDateTime(date)}>
      {displayFromNow(past, language.ofDates)}
    </time>
  )
})
