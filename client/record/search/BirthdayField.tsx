import { Input, TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import { tidyDate } from 'client/ui/dateText'
import { observer } from 'mobx-react-lite'
import { readDate } from 'model/dates'
import { type ReactNode, useState } from 'react'
import styles from './FilterForm.module.css'

type Birthday = [day: string, year: string]

interface BirthdayFieldProps {
  label: ReactNode
  names?: Birthday
  value: Birthday
  onChange(birthday: Birthday): void
}

/** A leap year, which has every day of the calendar. */
const anyYear = 2000
const isDay = (text: string) => !text || !!readDate(`${text}.${anyYear}`)
const isYear = (text: string) => !text || !!readDate(`01.01.${text}`)

/** The day and month, the year, or both: people look for those who have a birthday soon, or who are of an age. */
export const BirthdayField = observer(function BirthdayField({ label, names, value, onChange }: BirthdayFieldProps) {
  const [isLeft, setLeft] = useState(true)
  const [day, year] = value
  const wrong = isLeft && ((!isDay(day) && day) || (!isYear(year) && year))
  const events = {
    autoComplete: 'off',
    onFocus: () => setLeft(false),
    onBlur() {
      setLeft(true)
      const [, tidied] = /^(\d\d\.\d\d)\.\d{4}$/.exec(tidyDate(`${day.trim()}.${anyYear}`)) ?? []
      const tidy: Birthday = [tidied ?? day.trim(), year.trim()]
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
          error={isLeft && !isDay(day)}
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
          error={isLeft && !isYear(year)}
          onChange={event => onChange([day, event.currentTarget.value])}
          {...events}
        />
      </div>
    </Input.Wrapper>
  )
})
