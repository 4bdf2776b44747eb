/*
 * Edits the hours of a week as a table with a tick box for each hour of each day. The schedule
 * belongs to the form and maps day numbers, as text from '1' on, to lists of hours. Boxes and day
 * buttons both go through setDay, which hands a new schedule to onChange and leaves the old one as
 * it was.
 */
import { Input } from '@mantine/core'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import boxes from 'client/ui/tickBox.module.css'
import { observer } from 'mobx-react-lite'
import { weekDays } from 'model/platform/dates'
import { type Schedule, workHours } from 'model/telephony/callbackSettings'
import styles from './HourGrid.module.css'

/** When somebody calls back: the hours of each day, of which a press on its name takes all or none. */
export const HourGrid = observer(function HourGrid({ value, onChange, error }: FieldProps) {
  const schedule: Schedule = value
  const setDay = (day: string, hours: readonly string[]) => {
    // Takes the day out first, so that a day left without hours has no key at all; the day buttons
    // rely on this to show whether a day is in use.
    const { [day]: _, ...others } = schedule
    // Filtering workHours puts the hours in their usual order and drops doubles: ticking the
    // second hour after the fourth still stores the second one first.
    onChange(hours.length > 0 ? { ...others, [day]: workHours.filter(hour => hours.includes(hour)) } : others)
  }
  return (
    <Input.Wrapper labelElement="div" label={t('workHours')} required error={error}>
      <table className={styles.grid}>
        <thead>
          <tr>
            <td />
            {weekDays.map((name, index) => {
              const day = `${index + 1}`
              // A day with only some hours counts as pressed, so a press clears it and the next
              // one takes all hours.
              return (
                <th key={day} scope="col">
                  <button
                    type="button"
                    className={`weekDay ${styles.day}`}
                    aria-pressed={!!schedule[day]}
                    onClick={() => setDay(day, schedule[day] ? [] : workHours)}
                  >
                    {t(name)}
                  </button>
                </th>
              )
            })}
          </tr>
        </thead>
        <tbody>
          {workHours.map(hour => (
            <tr key={hour}>
              <th scope="row">{hour}</th>
              {weekDays.map((name, index) => {
                // The number finds the same key as the text '1' used above. Both count from 1 in
                // the order of weekDays and must change together.
                const hours = schedule[index + 1] ?? []
                return (
                  <td key={name}>
                    <label className={styles.hour}>
                      <input
                        type="checkbox"
                        className={`chooseHour ${boxes.box}`}
                        aria-label={`${t(name)}, ${hour}`}
                        checked={hours.includes(hour)}
                        onChange={({ currentTarget: { checked } }) =>
                          setDay(`${index + 1}`, checked ? [...hours, hour] : hours.filter(other => other !== hour))
                        }
                      />
                    </label>
                  </td>
                )
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </Input.Wrapper>
  )
})
