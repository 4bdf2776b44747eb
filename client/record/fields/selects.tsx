import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { personName, userGroupName } from 'client/record/names'
import { type Choice, SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { useGoneChoices } from 'client/ui/useGoneChoices'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { type Dictionary, type DictionaryName, dictionaries, groups, people } from './choices'
import { NoneYet } from './NoneYet'
import { withTools } from './withTools'

type ChoiceProps = Omit<SelectFieldProps, 'choices' | 'nameOfMissing'>

interface PersonSelectProps extends ChoiceProps {
  /** Other entries, behind the people. */
  entries?: readonly Choice[]
}

/** Who is responsible. Somebody who has left the company stays until another person is chosen. */
export const PersonSelect = observer(function PersonSelect({ entries = [], ...props }: PersonSelectProps) {
  useSubscription('thisComaniesResponsibleUsers')
  return (
    <SelectField
      label={t('contact.cavabdeh')}
      {...props}
      choices={[...people(), ...entries]}
      nameOfMissing={personName(props.value) || t('contact.cavabdeh_sec')}
    />
  )
})

/** Who can see a record: everybody, or one group. */
export const GroupSelect = observer(function GroupSelect(props: ChoiceProps) {
  useSubscription('user_group_settings')
  const choices = groups()
  const [gone] = useGoneChoices([props.value], choices)
  return (
    <SelectField
      label={t('company.kimgorebiler')}
      {...props}
      error={props.error || (gone && t('choiceIsGone'))}
      choices={choices}
      nameOfMissing={gone?.label ?? userGroupName(props.value)}
    />
  )
})

interface DictionarySelectProps extends ChoiceProps {
  /** Which list; the same one as long as the field stands. */
  of: DictionaryName
  /** Other entries, before those of the list. */
  entries?: readonly Choice[]
  /** The id of an entry that cannot be chosen. */
  without?: string
  /** Draws a "+" for an entry that is missing. */
  canAdd?: boolean
  /** Outside scripts know the "+" by these. */
  addNames?: { id: string; className: string }
  /** The form for a missing entry, where the list brings none. */
  adding?: Dictionary['adding']
  /** The page of an entry is this and its id. */
  path?: string
}

export const DictionarySelect = observer(function DictionarySelect({
  of,
  entries = [],
  without,
  canAdd = false,
  addNames,
  adding: ownForm,
  path,
  ...props
}: DictionarySelectProps) {
  const { label, prompt, nameOf, useEntries, choices, adding = ownForm }: Dictionary = dictionaries[of]
  const [isAdding, setAdding] = useState<boolean>()
  const entriesFeed = useEntries()
  const listed = [...entries, ...choices()].filter(({ value }) => value !== without)
  const [gone] = useGoneChoices([props.value], listed)
  // Nobody is to stand before a form that cannot be saved.
  const isStuck = props.required && entriesFeed?.ready && listed.length === 0
  const mayAdd = adding && (canAdd || (isStuck && can('settings', 'show')))
  return (
    <>
      <SelectField
        label={t(label)}
        prompt={{ value: prompt.value, label: t(prompt.label) }}
        {...props}
        error={
          (isStuck && !mayAdd && <NoneYet text={t('nothingToChoose')} />) || props.error || (gone && t('choiceIsGone'))
        }
        inputContainer={withTools({
          label: props.label ?? t(label),
          onAddNew: mayAdd ? () => setAdding(true) : undefined,
          names: addNames,
          path: path && (nameOf(props.value) ? path + props.value : ''),
        })}
        choices={listed}
        nameOfMissing={nameOf(props.value) || gone?.label}
      />
      {isAdding !== undefined &&
        adding?.({ opened: isAdding, onClose: () => setAdding(false), onAdded: props.onChange })}
    </>
  )
})
