/*
 * Offers names used before under a text field while one types. The text goes up through `onChange`
 * and comes back as `value`, which is also what the subscription searches for. A chosen offer
 * takes the same way up and closes the list, whereas typing opens it.
 */
import { Combobox, type TextInputProps, useCombobox } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { LimitedText } from 'client/ui/LimitedText'
import { leaveUnheard } from 'client/ui/secondClicks'
import { observer } from 'mobx-react-lite'
import styles from './NameField.module.css'

interface NameFieldProps extends Omit<TextInputProps, 'value' | 'onChange'> {
  /** Which records lend their names. */
  names: 'expensesByName' | 'incomesByName'
  /** Left out: a record that has its name already needs no other. */
  offers?: boolean
  value: string
  maxLength: number
  onChange(name: string): void
}

/** Names that were given before are offered: the same thing is then called the same. */
export const NameField = observer(function NameField({
  names,
  offers = false,
  value,
  onChange,
  ...field
}: NameFieldProps) {
  // Clears the marked option on closing, so that the list does not open again with a choice left
  // over from an earlier search. The callback runs later, when `list` is already set.
  const list = useCombobox({ onDropdownClose: () => list.resetSelectedOption() })
  // Whoever presses the box beside its names means what lies below, and presses again.
  const leave = () => {
    // Moves the focus to the nearest ancestor that takes it from code. The field thereby loses it,
    // and its `onBlur` closes the list. `preventScroll` keeps the page from jumping.
    list.targetRef.current?.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true })
    leaveUnheard()
  }
  // Mantine's store may say open while nothing but spaces is typed; the list then stays hidden and
  // no search runs.
  const isOpen = offers && list.dropdownOpened && value.trim() !== ''
  // While the list is closed, `false` goes in place of a subscription name.
  const { docs, ready, isChanging } = useSubscription(isOpen && names, value)
  return (
    <Combobox
      store={list}
      position="bottom-start"
      dropdownPadding={4}
      onOptionSubmit={name => {
        onChange(name)
        // Setting the value from code does not fire the input's own change event, so the list is
        // not opened again by the choice.
        list.closeDropdown()
      }}
    >
      <Combobox.Target withExpandedAttribute>
        <LimitedText
          id="name"
          name="name"
          autoComplete="off"
          spellCheck={false}
          {...field}
          value={value}
          onChange={({ currentTarget }) => {
            onChange(currentTarget.value)
            list.openDropdown()
          }}
          onBlur={() => list.closeDropdown()}
        />
      </Combobox.Target>
      <Combobox.Dropdown className="search_ul_li expense_name_search_ul_li" hidden={!isOpen || !ready}>
        <Combobox.Header className={styles.title} onClick={leave}>
          {t('similar_expenses')}
        </Combobox.Header>
        <Combobox.Options className={styles.list} aria-label={t('similar_expenses')}>
          {docs.map(({ _id, name }) => (
            <Combobox.Option key={_id} value={name} className="search_li expense_search_li name_search_li">
              {name}
            </Combobox.Option>
          ))}
          {docs.length === 0 && !isChanging && (
            <Combobox.Empty className={styles.none} onClick={leave}>
              {t('no_similar_expenses')}
            </Combobox.Empty>
          )}
        </Combobox.Options>
      </Combobox.Dropdown>
    </Combobox>
  )
})
