/*
 * Asks for a birthday in two text inputs, one for day and month and one for the year. Each
 * keystroke goes to the owner as typed; the tidying and the error message wait until the input is
 * left. Both inputs share one message and one focus state.
 */
import { Input, TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import { isWrongDayOfYear, isWrongYear, tidyDayOfYear } from 'client/ui/dateText'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import styles from './FilterForm.module.css'

type Birthday = [day: string, year: string]

interface BirthdayFieldProps {
  label: ReactNode
  names?: Birthday
  value: Birthday
  onChange(birthday: Birthday): void
}

/** The day and month, the year, or both: people look for those who have a birthday soon, or who are of an age. */
export const BirthdayField = observer(function BirthdayField({ label, names, value, onChange }: BirthdayFieldProps) {
  // True at first, so a wrong value that was there from the start is marked at once.
  const [isLeft, setLeft] = useState(true)
  const [day, year] = value
  // The wrong text itself, for the message; the day comes first if both are wrong. An empty text
  // gives no message.
  const wrong = isLeft && ((isWrongDayOfYear(day) && day) || (isWrongYear(year) && year))
  const events = {
    autoComplete: 'off',
    onFocus: () => setLeft(false),
    onBlur() {
      setLeft(true)
      // Both parts are tidied, whichever input was left. The owner hears of it only if something
      // changed: a year typed as "1990 " is sent once more as "1990".
      const tidy: Birthday = [tidyDayOfYear(day), year.trim()]
      if (tidy.join() !== value.join()) onChange(tidy)
    },
  }
  return (
    <Input.Wrapper
      label={label}
      labelProps={{ htmlFor: names?.[0] }}
      error={wrong && t('validationErrors.invalidDate', { name: wrong })}
    >
      <div className={styles.pair}>
        <TextInput
          id={names?.[0]}
          name={names?.[0]}
          aria-label={t('birthdayStringDay')}
          placeholder={t('dateForm').slice(0, 5)}
          value={day}
          error={isLeft && isWrongDayOfYear(day)}
          onChange={event => onChange([event.currentTarget.value, year])}
          {...events}
        />
        <span aria-hidden>.</span>
        <TextInput
          id={names?.[1]}
          name={names?.[1]}
          aria-label={t('birthdayYear')}
          placeholder={t('dateForm').slice(6)}
          inputMode="numeric"
          maxLength={4}
          value={year}
          error={isLeft && isWrongYear(year)}
          onChange={event => onChange([day, event.currentTarget.value])}
          {...events}
        />
      </div>
    </Input.Wrapper>
  )
})
