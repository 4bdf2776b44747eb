/*
 * Makes form rows out of stored extensions and draws them for editing. The parent form owns the
 * list: typedRows gives its start, every edit goes back as a whole list through onChange, and
 * filledRows leaves out the blank ones before saving. The mobile and transfer inputs depend on
 * columns, the password input on passwordOf.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { people } from 'client/record/fields/choices'
import { AddRowButton } from 'client/ui/AddRowButton'
import { required } from 'client/ui/required'
import { SecretField } from 'client/ui/SecretField'
import { SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { newId } from 'model/platform/ids'
import { type ExchangeSettings, type ExtensionRow, isTaken } from 'model/telephony/exchangeSettings'
import styles from './ExtensionRows.module.css'

/**
 * With no field missing, each input has a value to show and filledRows can trim the texts without
 * checks.
 */
type TypedRow = Required<ExtensionRow>

/**
 * What is given comes last and so wins over the blanks, also over the new id: typedRow({
 * extension: '101' }) is a new row for 101 without a person. A field given as undefined would
 * overwrite its blank too, so callers fill in defaults first.
 */
export const typedRow = (row: Partial<TypedRow> = {}): TypedRow => ({
  _id: newId(),
  extension: '',
  userId: '',
  password: '',
  mobile: '',
  autoTransfer: false,
  ...row,
})

/**
 * The stored username becomes the extension. Stored secrets are not carried over, so passwords
 * start empty. Where nothing is stored, or the list is empty, there is one blank row to type in.
 */
export const typedRows = (stored?: ExchangeSettings): TypedRow[] =>
  stored?.identities.length
    ? stored.identities.map(({ _id, username, userId = '', mobile = '', autoTransfer = false }) =>
        typedRow({ _id, extension: username, userId, mobile, autoTransfer }),
      )
    : [typedRow()]

/** One that nobody has filled in is none. */
export const filledRows = (rows: TypedRow[]) =>
  rows.filter(({ extension, userId, password, mobile }) =>
    [extension, userId, password, mobile].some(text => text.trim()),
  )

interface ExtensionRowsProps {
  /**
   * The ids must differ from each other, since they are the keys of the drawn rows.
   */
  rows: TypedRow[]
  onChange(rows: TypedRow[]): void
  /** Something is wrong with one of them. */
  isWrong: boolean
  columns: readonly ('mobile' | 'password' | 'autoTransfer')[]
  /** Whether the row's password is stored, and still holds for what stands in the form. */
  passwordOf?(row: TypedRow): { isStored: boolean; isElsewhere: boolean }
  /** Extensions that the exchange has no more. */
  gone?: readonly string[]
}

/** The extensions of the exchange, each for one person at most. */
export const ExtensionRows = observer(function ExtensionRows(props: ExtensionRowsProps) {
  const { rows, onChange, isWrong, columns, passwordOf, gone = [] } = props
  const { lines, add, addButton } = useRows(rows, onChange)

  // Gives the first message that applies, or false. A gone or doubled extension is reported while
  // typing; an empty one waits until the form has found the rows wrong.
  function wrongExtension(row: TypedRow) {
    if (gone.includes(row.extension)) return t('telephony.extensionGone')
    if (isTaken(rows, row, 'extension')) return t('telephony.sameExtension')
    // Only a row with something else in it needs an extension: one with just a person chosen gets
    // the message, while a wholly blank row does not, as it is not saved.
    const isEmpty = isWrong && !row.extension.trim() && filledRows([row]).length > 0
    return isEmpty && required(t('extension'))
  }

  // A person chosen in one row is not offered in the others. The row itself is skipped by object
  // identity, so the lines must hold the very objects of rows, or a row's own person would vanish
  // from its list. Any number of rows may stay unassigned, since the prompt is no person. A single
  // row has no remove button.
  return (
    <div className={styles.rows}>
      {lines.map(({ row, isNew, change, remove }, index) => {
        const password = passwordOf?.(row)
        // A typed password is enough by itself. Without one, the stored password counts only while
        // it still fits: isStored with isElsewhere also true still lacks a password.
        const lacksPassword = !row.password && !(password?.isStored && !password.isElsewhere)
        // Keyed by id, because the extension changes with each character typed, and a changing key
        // would mount the input again and lose the focus. The label falls back to the position,
        // counted from 1.
        return (
          <fieldset key={row._id} className={styles.row} aria-label={`${t('extension')} ${row.extension || index + 1}`}>
            <TextInput
              classNames={{ input: 'extension' }}
              label={t('extension')}
              autoComplete="off"
              autoFocus={isNew}
              inputMode="tel"
              maxLength={30}
              value={row.extension}
              error={wrongExtension(row)}
              onChange={event => change({ ...row, extension: event.currentTarget.value })}
            />
            {columns.includes('mobile') && (
              <TextInput
                classNames={{ input: 'mobileExtension' }}
                label={t('mobileExtension')}
                autoComplete="off"
                inputMode="tel"
                maxLength={50}
                value={row.mobile}
                onChange={event => change({ ...row, mobile: event.currentTarget.value })}
              />
            )}
            {password && (
              <SecretField
                classNames={{ input: 'password' }}
                label={t('password')}
                {...password}
                value={row.password}
                error={isWrong && lacksPassword && filledRows([row]).length > 0 && required(t('password'))}
                onChange={event => change({ ...row, password: event.currentTarget.value })}
              />
            )}
            <SelectField
              className="selectUsers"
              label={t('contact.responsibleUser')}
              value={row.userId}
              prompt={{ value: '', label: t('notAssigned') }}
              choices={people().filter(({ value }) => !rows.some(other => other !== row && other.userId === value))}
              onChange={userId => change({ ...row, userId })}
            />
            {columns.includes('autoTransfer') && (
              <SelectField
                className="selectTransfers"
                label={t('transferResponsibleUsers')}
                title={t('transferResponsibleUsersHelpText')}
                value={`${row.autoTransfer}`}
                choices={[
                  { value: 'false', label: t('no') },
                  { value: 'true', label: t('yes') },
                ]}
                onChange={value => change({ ...row, autoTransfer: value === 'true' })}
              />
            )}
            {rows.length > 1 && (
              <ActionIcon
                className={`removeExtension ${styles.remove}`}
                aria-label={`${t('delete')}: ${row.extension || index + 1}`}
                onClick={remove}
              >
                <IconX />
              </ActionIcon>
            )}
          </fieldset>
        )
      })}
      <AddRowButton ref={addButton} id="addMoreExtension" what={t('extension')} onClick={() => add(typedRow())} />
    </div>
  )
})
