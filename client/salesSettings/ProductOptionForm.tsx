/*
 * Adds or edits a product option: a name and a list of values, each with a text per language,
 * where the default language must be filled in. `typedOption` turns the stored record into what
 * the fields hold, `useRecordForm` keeps that together with its errors, and `means` turns it back
 * into the shape of the record. `useRows` adds and removes values, and `TextsInput` draws the
 * language fields for the name and for each value alike.
 */
import { ActionIcon } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import type { EntryFormProps } from 'client/record/entries/EntryForm'
import { AddRowButton } from 'client/ui/AddRowButton'
import { LimitedText } from 'client/ui/LimitedText'
import { Segments } from 'client/ui/Segments'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import type { LanguageCode } from 'model/platform/reference'
import { ProductOptionRecord } from 'model/record/dictionaries'
import { type ReactNode, useState } from 'react'
import styles from './ProductOptionForm.module.css'

type Texts = Record<LanguageCode, string>

/**
 * The option as the fields hold it: each language has a string, '' where nothing was typed, though
 * the record may lack some.
 */
interface TypedOption {
  defaultLanguage: LanguageCode
  name: Texts
  /**
   * `isNew` marks values added in this dialog. Only they get a button to remove them; stored ones
   * can be changed but stay.
   */
  values: { _id: string; i18n: Texts; isNew?: boolean }[]
}

/**
 * Sets the order of the languages both in the choice of the default and in each group of fields.
 */
const languages = ['az', 'en', 'ru'] as const satisfies readonly LanguageCode[]
/**
 * Fills in the languages that are missing: { en: 'Red' } becomes { az: '', en: 'Red', ru: '' }.
 * `isEmpty` relies on this, since it trims the text without asking whether there is one.
 */
const typedTexts = (texts: Partial<Texts> = {}): Texts => ({ az: '', en: '', ru: '', ...texts })
/**
 * The id is made here, before anything is stored, because the row needs a lasting key and its
 * fields need ids of their own.
 */
const newValue = () => ({ _id: newId(), i18n: typedTexts(), isNew: true })

function typedOption(option?: ProductOptionRecord): TypedOption {
  const { defaultLanguage = 'az', name, values = [] } = option ?? {}
  const rows = values.map(({ _id, i18n }) => ({ _id, i18n: typedTexts(i18n) }))
  // There is always a row to type into: an option without values starts with one new value. The
  // remove button keeps to this as well, as it is missing when only one row is left.
  return { defaultLanguage, name: typedTexts(name?.i18n), values: rows.length > 0 ? rows : [newValue()] }
}

/** What products come in, such as a colour, with its values; each has a text in any of the languages. */
export const ProductOptionForm = observer(function ProductOptionForm(props: EntryFormProps) {
  const { opened, onClose, onAdded } = props
  const entry = props.entry as ProductOptionRecord | undefined
  // Worked out once, at the first draw. `typedOption` may make a new id, so calling it at each
  // draw would give a different start every time.
  const [start] = useState(() => typedOption(entry))
  const form = useRecordForm({
    start,
    schema: ProductOptionRecord,
    // Undoes `typedOption`: the texts of the name go back under `i18n`, and an option being edited
    // gets its id again.
    means: ({ defaultLanguage, name, values }) => ({
      ...(entry && { _id: entry._id }),
      defaultLanguage,
      name: { i18n: name },
      values,
    }),
    wrong: { name: () => t('nameInDefaultLangRequired'), values: () => t('valueInDefaultLangRequired') },
    // A name that is already taken is shown at the name field; for other errors this gives
    // `false`.
    refused: ({ error }) => error === TolvanErrorReasons.nameExists && { name: t('nameExists') },
    add: { method: 'add.productOption', args: option => [option], done: 'addedSuccessfully' },
    edit: entry && {
      method: 'edit.productOption',
      // The id goes twice, as the first argument and within the option, where `means` has put it.
      args: option => [entry._id, option],
      done: 'editedSuccessfully',
    },
    onSaved({ record, answer }) {
      // Only after adding: the answer of the method is passed on as the id of the new option, with
      // its name in the default language, so that whoever opened the dialog can use it.
      if (!entry) onAdded?.(String(answer), record.name.i18n?.[record.defaultLanguage] ?? '')
      onClose()
    },
  })
  const { defaultLanguage, name, values } = form.typed
  const { errors, setFieldValue, clearFieldError } = form.form
  const isEmpty = (texts: Texts) => !texts[defaultLanguage].trim()
  // The error concerns the values as a whole, so its message goes to the first one without a text
  // in the default language. With 'en' as default and the English texts 'Red', '' and '', that is
  // the second row.
  const firstEmpty = errors.values ? values.find(({ i18n }) => isEmpty(i18n)) : undefined
  // The rows have no state of their own: each change replaces the whole list in the form.
  const { lines, add, addButton } = useRows(values, next => setFieldValue('values', next))

  return (
    <FormDialog
      id="productOptionAddModal"
      size="lg"
      form={form}
      opened={opened}
      onClose={onClose}
      title={t(entry ? 'productOptionEdit' : 'productOptionAdd')}
      save={t(entry ? 'settings.edit' : 'settings.add')}
      formId="productOptionAddForm"
      saveId="addProductOptionButton"
      isEdit={!!entry}
      guardsText
    >
      <div>
        <p className={styles.label}>{t('defaultLanguage')}</p>
        <Segments
          label={t('defaultLanguage')}
          value={defaultLanguage}
          options={languages.map(value => ({ value, label: value.toUpperCase(), id: value, name: 'defaultLanguage' }))}
          onChange={value => {
            // Changes which field of each group must be filled in, for the name and all values at
            // once; the texts themselves stay.
            setFieldValue('defaultLanguage', value)
            // It was about another field.
            clearFieldError('name')
          }}
        />
      </div>
      <div>
        <p className={styles.label}>{t('product.sizeTypename')}</p>
        <TextsInput
          label={t('product.sizeTypename')}
          id="productOptionName"
          value={name}
          required={defaultLanguage}
          error={errors.name}
          onChange={texts => setFieldValue('name', texts)}
        />
      </div>
      <div className={styles.values}>
        <p className={styles.label}>{t('productOptionValue')}</p>
        {lines.map(({ row: value, isNew, change, remove }, index) => (
          <div key={value._id} className={styles.value}>
            <TextsInput
              label={`#${index + 1}`}
              id="productValue"
              ofId={value._id}
              autoFocus={isNew}
              value={value.i18n}
              required={defaultLanguage}
              error={value === firstEmpty && errors.values}
              onChange={i18n => change({ ...value, i18n })}
            />
            {value.isNew && values.length > 1 && (
              <ActionIcon className="deleteOption" aria-label={`${t('delete')}: #${index + 1}`} onClick={remove}>
                <IconX />
              </ActionIcon>
            )}
          </div>
        ))}
        <AddRowButton
          ref={addButton}
          id="addMoreOptionValue"
          what={t('productOptionValue')}
          onClick={() => add(newValue())}
        />
      </div>
    </FormDialog>
  )
})

interface TextsInputProps {
  label: string
  /** Ids are made of it, the language and the id of the value. */
  id: string
  /**
   * Given for values but not for the name. It keeps ids apart, as 'productValueAZ' alone would
   * occur in each row, and also brings the number in front of the row.
   */
  ofId?: string
  autoFocus?: boolean
  value: Texts
  /** The language that must not be empty. */
  required: LanguageCode
  error?: ReactNode
  /**
   * Receives all the languages, with the changed one replaced, so the caller can store the result
   * as it is.
   */
  onChange(texts: Texts): void
}

/**
 * Only the field of the required language shows the error and takes the focus. For the name that
 * happens through `data-autofocus`, which Mantine's dialogs look for when they open; a value added
 * later uses `autoFocus`, because the dialog is open by then.
 */
const TextsInput = ({ label, id, ofId = '', autoFocus, value, required, error, onChange }: TextsInputProps) => (
  <fieldset className={styles.texts} aria-label={label}>
    {ofId && <span className={styles.number}>{label}</span>}
    {languages.map(language => (
      <LimitedText
        key={language}
        id={`${id}${language.toUpperCase()}${ofId}`}
        classNames={{ input: ofId && `${id}${language.toUpperCase()}` }}
        aria-label={`${label} ${language.toUpperCase()}`}
        leftSection={<span className={styles.language}>{language.toUpperCase()}</span>}
        data-autofocus={(!ofId && language === required) || undefined}
        autoFocus={autoFocus && language === required}
        maxLength={50}
        value={value[language]}
        error={language === required && error}
        onChange={event => onChange({ ...value, [language]: event.currentTarget.value })}
      />
    ))}
  </fieldset>
)
