/*
 * Defines the three fields that belong to contacts alone, once for the form and once more for the
 * card. Each names the path it stands for; birthday and gender also bring their own view and
 * input.
 */
import { language, t } from 'client/platform/texts'
import type { Field } from 'client/record/fields/field'
import { genderName } from 'client/record/names'
import { DateField } from 'client/ui/DateField'
import { dateText, dayOf } from 'client/ui/dateText'
import { SelectField } from 'client/ui/SelectField'
import { displayBirthday } from 'model/platform/dates'

export const post: Field = { path: 'post', id: 'post_contact', label: 'contact.vezife' }

export const birthday: Field = {
  path: 'birthday',
  label: 'contact.tevelud',
  typed: { of: dateText, means: dayOf },
  // The language is read within the function, so each call uses the one set at that moment.
  view: (day: Date) => displayBirthday(day, language.ofDates),
  input: field => <DateField name="birthday" label={t('contact.tevelud')} isLongAgo {...field} />,
}

/**
 * The start value equals the value of the prompt below, so an untouched field shows the prompt.
 * Change both together.
 */
export const gender: Field = {
  path: 'gender',
  id: 'gender',
  label: 'contact.cinsi',
  start: 'none',
  view: genderName,
  input: field => (
    <SelectField
      label={t('contact.cinsi')}
      prompt={{ value: 'none', label: t('contact.cinsi') }}
      choices={[
        { value: 'male', label: t('profile.male') },
        { value: 'female', label: t('profile.female') },
      ]}
      {...field}
    />
  ),
}
