/*
 * Edits a record's phones, e-mail addresses or profiles as rows, each with a type beside a text.
 * The caller owns the rows; `useRows` turns them and `onChange` into lines that can change or
 * remove themselves. What depends on the kind comes from `looks`, and what depends on the
 * surrounding form from `classes` and `companyIds`, so the markup is the same for all of them.
 * Edits replace a row by a copy that keeps its key.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { type TextKey, t, textOf } from 'client/platform/texts'
import { AddRowButton } from 'client/ui/AddRowButton'
import { keyboardFor } from 'client/ui/keyboards'
import { SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './MultiValueEditor.module.css'
import { newRow, typeLabel, type ValueKind, type ValueRow, valueKinds } from './valueRows'

interface MultiValueEditorProps {
  kind: ValueKind
  /** From `valueRows`; `collectEntries` makes the record's list of them. */
  rows: readonly ValueRow[]
  /**
   * Takes the whole list, not just the row that changed.
   */
  onChange(rows: ValueRow[]): void
  host: Host
  /**
   * Replaces the legend only; the text fields and the add button are still named after the kind.
   */
  label?: ReactNode
  /** Stands around the field of each row, such as a hint at whose number it is. */
  around?(row: ValueRow, field: ReactNode): ReactNode
}

/**
 * Picks the class names; `companyForm` also brings ids for the first fields and a suffix for the
 * buttons.
 */
type Host = 'card' | 'contactForm' | 'companyForm'

/**
 * `add` serves twice: as the id of the add button and, with "addbutton" swapped for
 * "remove_input", as the class of the delete buttons. "addbuttonPhone" thus gives
 * "remove_inputPhone", so a new entry must contain "addbutton" too. `satisfies` demands an entry
 * for each kind with a known text key, while `as const` keeps the exact strings.
 */
const looks = {
  phones: { label: 'contact.phone', input: { type: 'tel' }, firstId: 'firstnumber', add: 'addbuttonPhone' },
  emails: {
    label: 'contact.email',
    input: { type: 'text', ...keyboardFor('emails') },
    firstId: 'firstemail',
    add: 'addbuttonEmail',
  },
  social: {
    label: 'contact.sosial_sebeke_profili',
    input: { type: 'text', ...keyboardFor('social') },
    firstId: undefined,
    add: 'addbuttonSosial',
  },
} as const satisfies Record<ValueKind, { label: TextKey; [name: string]: unknown }>

/** Styles and tests know the fields by these classes. */
const classes: Record<ValueKind, Record<Host, { input: string; type: string }>> = {
  phones: {
    card: { input: 'multi-phone-edit-profile', type: 'phonesTypesEditProfile' },
    contactForm: { input: 'multi-phone mobile_number_contact_add', type: 'selectPhoneType' },
    companyForm: { input: 'multi-phone-company', type: 'selectpicker_phone_company' },
  },
  emails: {
    card: { input: 'multi-email-profile-edit', type: 'emailsTypesProfileEdit' },
    contactForm: { input: 'multi-email email_address_contact_add', type: 'selectEmailType' },
    companyForm: { input: 'multi-email-company', type: 'selectpicker_email_company' },
  },
  social: {
    card: { input: 'multi-socialInput-profile-edit', type: 'socialTypesProfileEdit' },
    contactForm: { input: 'multi-socialInput', type: 'selectSocialType' },
    companyForm: { input: 'multi-socialInput-company', type: 'selectpicker_sosial_company' },
  },
}

/** Those of the first two fields of a new company. */
const companyIds: Record<ValueKind, readonly string[]> = {
  phones: ['mobile_number', 'mobile_number2'],
  emails: ['email_address', 'email_address2'],
  social: [],
}

/** The phones, e-mail addresses or profiles of one record. The first is the main one. */
export const MultiValueEditor = observer(function MultiValueEditor({
  kind,
  rows,
  onChange,
  host,
  label,
  around = (_, field) => field,
}: MultiValueEditorProps) {
  const look = looks[kind]
  const { lines, add, addButton } = useRows(rows, onChange)
  const title = label ?? t(look.label)
  // Makes "addbuttonPhoneCompany" out of "addbuttonPhone" on the company form. Profiles go without
  // it there: their button stays "addbuttonSosial" in each host.
  const suffix = host === 'companyForm' && kind !== 'social' ? 'Company' : ''

  return (
    <fieldset className={styles.editor}>
      <legend className={styles.label}>{title}</legend>
      <div className={styles.rows}>
        {lines.map(({ row, isNew, change, remove }, index) => {
          // Ends up in `data-id`, not in the `id` attribute, which only the company form sets, and
          // only for its first two phones and addresses. The first row has a fixed name where the
          // kind has one; profiles have none and use the row's key from the start.
          const id = index === 0 ? (look.firstId ?? row.key) : row.key
          // The key belongs to the row and not to its place: with the second of three rows
          // removed, the third keeps its own field and focus. The first row gets the mark of the
          // main one in place of a delete button, so it cannot be removed here.
          return (
            <div key={row.key} className={styles.row}>
              <SelectField
                classNames={{ input: classes[kind][host].type }}
                aria-label={t('_type')}
                value={row.type}
                onChange={type => change({ ...row, type })}
                choices={typesOf(kind, row).map(type => ({ value: type, label: textOf(typeLabel(kind, type)) }))}
                prompt={row.type === '' ? { value: '', label: t('social.socialNetwork') } : undefined}
                nameOfMissing={textOf(typeLabel(kind, row.type))}
              />
              {around(
                row,
                <TextInput
                  {...look.input}
                  id={host === 'companyForm' ? companyIds[kind][index] : undefined}
                  classNames={{ input: classes[kind][host].input }}
                  data-id={id}
                  aria-label={`${t(look.label)} ${index + 1}`}
                  autoComplete="off"
                  spellCheck={false}
                  autoFocus={isNew}
                  // The number is what somebody wants to type, not its kind.
                  data-autofocus={(kind === 'phones' && index === 0) || undefined}
                  value={row.text}
                  onChange={event => change({ ...row, text: event.currentTarget.value })}
                />,
              )}
              {index > 0 ? (
                <ActionIcon
                  size="var(--control-medium)"
                  className={`${look.add.replace('addbutton', 'remove_input')}${suffix}`}
                  data-id={row.key}
                  aria-label={`${t('delete')} ${row.text}`}
                  onClick={remove}
                >
                  <IconTrash />
                </ActionIcon>
              ) : (
                <span className={styles.main} data-unsaid={kind === 'social' || undefined}>
                  {t('contact.esas')}
                </span>
              )}
            </div>
          )
        })}
        <AddRowButton
          ref={addButton}
          what={t(look.label)}
          id={`${look.add}${suffix}`}
          onClick={() => add(newRow(kind))}
        />
      </div>
    </fieldset>
  )
})

/**
 * A row marked `isAdded` chooses among the usual types, another one among all types of its kind.
 * The label of the type it holds is handed to the select separately, as `nameOfMissing`, for a
 * type that is not among the choices.
 */
const typesOf = (kind: ValueKind, row: ValueRow): readonly string[] =>
  row.isAdded ? valueKinds[kind].usualTypes : valueKinds[kind].types
