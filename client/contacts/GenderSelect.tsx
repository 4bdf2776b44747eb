/*
 * Draws a select for male, female or the prompt, whose value is "none".
 */
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/add/addForm'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'

export const GenderSelect = observer(function GenderSelect(field: Omit<FieldProps, 'classNames'>) {
  // The caller's props are spread last, so an equally named one replaces the id, label or choices
  // given here.
  return (
    <SelectField
      id="gender"
      label={t('contact.cinsi')}
      prompt={{ value: 'none', label: t('contact.cinsi') }}
      choices={[
        { value: 'male', label: t('profile.male') },
        { value: 'female', label: t('profile.female') },
      ]}
      {...field}
    />
  )
})
