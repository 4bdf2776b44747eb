import { Languages, User_Groups_Data } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { named } from 'client/record/fields/choices'
import { type Choice, SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'

type ChoiceProps = Omit<SelectFieldProps, 'choices'>

interface ActiveSelectProps extends Omit<ChoiceProps, 'value' | 'onChange'> {
  value: boolean
  onChange(value: boolean): void
  /** It is about something that the person may use, and not about himself. */
  ofService?: boolean
}

/** Whether an account, or something of it, is switched on. */
export const ActiveSelect = observer(function ActiveSelect({
  value,
  onChange,
  ofService = false,
  ...select
}: ActiveSelectProps) {
  return (
    <SelectField
      {...select}
      value={String(value)}
      onChange={chosen => onChange(chosen === 'true')}
      choices={[
        { value: 'true', label: t(ofService ? 'users.serviceOn' : 'users.active') },
        { value: 'false', label: t(ofService ? 'users.serviceOff' : 'users.deactive') },
      ]}
    />
  )
})

/** "none" until somebody has chosen. */
export const GenderSelect = observer(function GenderSelect(props: ChoiceProps) {
  return (
    <SelectField
      label={t('accounts.gender')}
      prompt={{ value: 'none', label: t('users.notChosen') }}
      choices={[
        { value: 'male', label: t('accounts.male') },
        { value: 'female', label: t('accounts.female') },
      ]}
      {...props}
    />
  )
})

export const LanguageSelect = observer(function LanguageSelect(props: ChoiceProps) {
  return (
    <SelectField
      label={t('accounts.language')}
      choices={Languages.find().map(({ attr, name }) => ({ value: attr, label: name }))}
      {...props}
    />
  )
})

/** The groups that somebody can belong to; `user_group_settings` brings them. */
export const userGroups = (): Choice[] => User_Groups_Data.find({}, { sort: { name: 1 } }).map(named)
