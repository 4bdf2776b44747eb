/*
 * Edits the rule by which a task recurs: a frequency, the fields that this frequency needs, and an
 * end date. The typed value belongs to the form above; ruleOf completes it from the start for
 * display, and each change is merged into the typed value and handed back through onChange. So
 * what is shown can hold more than what has been typed.
 */
import { TextInput } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { DateField } from 'client/ui/DateField'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { monthdays, recurFreq } from 'model/platform/codes'
import { Months, weekDayMapping, weekDays } from 'model/platform/dates'
import { yearDay } from 'model/tasks/recurrence'
import type { RuleField } from './names'
import styles from './RecurrenceFields.module.css'
import { ruleOf, type TypedRule } from './typedTask'

/**
 * The texts of the frequencies. The satisfies clause makes the compiler complain when one of
 * recurFreq has no text here.
 */
const frequencies = { day: 'Day', week: 'week', month: 'month', year: 'year' } as const satisfies Record<
  (typeof recurFreq)[number],
  TextKey
>

interface RecurrenceFieldsProps {
  ids: Record<RuleField, string>
  value: TypedRule
  onChange(value: TypedRule): void
  /** What the rule starts from: where it names no day, it has the one of it. */
  start: Date
  error?: string
}

/** How often a task comes back, and until when. */
export const RecurrenceFields = observer(function RecurrenceFields({
  ids,
  value,
  onChange,
  start,
  error,
}: RecurrenceFieldsProps) {
  // The end is blanked because only the frequency and its days are read from the result; the end
  // field below shows the typed value directly.
  const { freq, day = '', month = 1, weekDays: chosen } = ruleOf({ ...value, ends: '' }, start)
  // Builds on the typed value and not on the completed rule, so days that were merely filled in
  // are stored only when a handler names them.
  const change = (changes: Partial<TypedRule>) => onChange({ ...value, ...changes })
  // A new frequency clears the days and the month, since a day of the month means nothing in a
  // weekly rule, and ruleOf completes them afresh. In a yearly rule the day passes through yearDay
  // when it is typed and again when the month changes. An emptied day stays '' while somebody
  // types, and leaving the field writes the completed day and month back.
  return (
    <div className={`reccuringInEdit ${styles.rule}`}>
      <label htmlFor={ids.recurFreq}>
        {t('repeat_interval')} <span className={styles.every}>{t('every')}</span>
      </label>
      <SelectField
        id={ids.recurFreq}
        name="recurFreq"
        choices={recurFreq.map(value => ({ value, label: t(frequencies[value]) }))}
        value={freq}
        onChange={freq => change({ freq, weekDays: [], day: undefined, month: undefined })}
      />
      {freq === 'week' && (
        <fieldset className={styles.weekDays} aria-label={t('weekdays')}>
          {weekDays.map(name => {
            const number = weekDayMapping[name]
            return (
              <label key={name}>
                <input
                  type="checkbox"
                  className="weekModuleWeeks"
                  value={name}
                  checked={chosen.includes(number)}
                  onChange={({ currentTarget }) => {
                    // The list starts from the completed days, so ticking one more box also stores
                    // those that ruleOf had filled in.
                    const others = chosen.filter(each => each !== number)
                    const ticked = new Set(currentTarget.checked ? [...others, number] : others)
                    // Rebuilt by walking through weekDays, so the numbers keep the order of the
                    // week whatever the order of ticking.
                    change({ weekDays: weekDays.map(each => weekDayMapping[each]).filter(each => ticked.has(each)) })
                  }}
                />
                {t(name)}
              </label>
            )
          })}
        </fieldset>
      )}
      {freq === 'month' && (
        <SelectField
          id={ids.monthDay}
          name="monthDay"
          aria-label={t('Day')}
          className={styles.day}
          choices={monthdays.map(day => ({
            value: `${day}`,
            label: day === 'lastDay' ? t('lastDay') : `${day}`,
          }))}
          value={day}
          onChange={day => change({ day })}
        />
      )}
      {freq === 'year' && (
        <div className={styles.dayOfYear}>
          <SelectField
            id={ids.yearModuleMonth}
            name="yearModuleMonth"
            aria-label={t('month')}
            choices={Months.map((name, index) => ({ value: `${index + 1}`, label: t(name) }))}
            value={`${month}`}
            onChange={month => change({ month: Number(month), day: yearDay(day, Number(month)) })}
          />
          <TextInput
            id={ids.monthDay}
            name="monthDay"
            className="yearModuleDay"
            aria-label={t('Day')}
            inputMode="numeric"
            value={value.day ?? day}
            onChange={({ currentTarget: { value } }) => change({ day: value && yearDay(value, month), month })}
            onBlur={() => change({ day, month })}
          />
        </div>
      )}
      <label htmlFor={ids.recurEndDate} className={styles.ends}>
        {t('contact.tarix_task')}
      </label>
      <DateField
        id={ids.recurEndDate}
        className="endData"
        name="recurEndDate"
        earliest={new Date()}
        value={value.ends}
        error={error}
        onChange={ends => change({ ends })}
      />
      <p className={styles.help}>{t('recurTaskEndDateHelp')}</p>
    </div>
  )
})
