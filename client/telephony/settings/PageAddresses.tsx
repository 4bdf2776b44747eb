/*
 * Edits a list of page addresses, one input to a row. The list belongs to the form, and useRows
 * hands changes on to onChange. The first row carries the visible label and cannot be removed, so
 * a list that starts with one address keeps at least one.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { AddRowButton } from 'client/ui/AddRowButton'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { isPageAddress } from 'model/telephony/callbackSettings'
import styles from './PageAddresses.module.css'

/** The pages that have the widget, with all pages below them. */
export const PageAddresses = observer(function PageAddresses({ value, onChange, error }: FieldProps) {
  // The rows are plain strings without an id, which is why they are keyed by position; two empty
  // rows can stand next to each other.
  const { lines, add, addButton } = useRows<string>(value, onChange)
  // The form has one error for the whole list. It shows only at addresses that fail isPageAddress,
  // so a good first row stays unmarked beside a bad second one.
  return (
    <div className={styles.addresses}>
      {lines.map(({ row: address, isNew, change, remove }, index) => (
        <div key={index} className={styles.row}>
          <TextInput
            classNames={{ input: 'pageUrl' }}
            label={index === 0 && t('pageUrl')}
            aria-label={`${t('pageUrl')} ${index + 1}`}
            required={index === 0}
            placeholder="https://"
            inputMode="url"
            autoComplete="off"
            autoFocus={isNew}
            spellCheck={false}
            value={address}
            error={error && !isPageAddress(address) && error}
            onChange={event => change(event.currentTarget.value)}
          />
          {index > 0 && (
            <ActionIcon
              className="removePageUrl"
              aria-label={`${t('delete')}: ${address || index + 1}`}
              onClick={remove}
            >
              <IconX />
            </ActionIcon>
          )}
        </div>
      ))}
      <AddRowButton ref={addButton} id="addMoreUrl" what={t('pageUrl')} onClick={() => add('')} />
    </div>
  )
})
