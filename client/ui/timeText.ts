import { t } from 'client/platform/texts'
import { TaskRemindTimes } from 'model/platform/codes'
import { getTimeIdentifier } from 'model/platform/dates'

/** "9", "930" and "9.30" as "09:30"; anything else as it is. */
export function tidyTime(text: string): string {
  const [, hours = '', minutes = '00'] = /^([01]?\d|2[0-3])(?:[:. ]?([0-5]\d))?$/.exec(text.trim()) ?? []
  return hours ? `${hours.padStart(2, '0')}:${minutes}` : text.trim()
}

/** "10 minutes", "2 hours" */
function timeBefore(minutes: number): string {
  const { value, key } = getTimeIdentifier(minutes)!
  if (key === 'day') return t('dayBefore')
  return `${value} ${t(key === 'hour' ? (value === 1 ? 'hour' : 'hours') : 'minutes')}`
}

/** How long before its time somebody can be reminded of something. */
export const reminderChoices = () =>
  Object.values(TaskRemindTimes).map(minutes => ({ value: `${minutes}`, label: timeBefore(minutes) }))
