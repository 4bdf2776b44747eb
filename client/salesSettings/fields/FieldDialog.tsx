/*
 * Shows the form for one custom field and sends it as a new field or as an edit. What is typed
 * lives in useRecordForm as a TypedField: the inputs hand partial changes to it and are drawn from
 * it again, and helpers from fieldForm work out the option rows. For saving, fieldEntry turns the
 * typed state into an entry, FieldEntry says what it must look like, and the `args` of add or edit
 * arrange it for the server method. Type and content can be chosen for a new field alone.
 */
import { Checkbox, Switch, TextInput } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { LimitedText } from 'client/ui/LimitedText'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { CustomFieldDefinition, CustomFieldKind } from 'model/record/customFields'
import type { FieldVisibility } from 'model/salesSettings/customFieldMethods'
import styles from './FieldDialog.module.css'
import {
  changedOptions,
  FieldEntry,
  fieldEntry,
  hasOptions,
  isTooMany,
  shownOptions,
  type TypedField,
  typedField,
  withCount,
  withDefault,
} from './fieldForm'

/**
 * Taken from the definition, so a type added there does not compile here until typeTexts has a
 * text for it.
 */
type FieldType = CustomFieldDefinition['type']

/**
 * The order of the keys is also the order of the choices in the dialog.
 */
export const typeTexts: Record<FieldType, TextKey> = {
  input: 'fields.inputField',
  checkbox: 'fields.checkboxGroup',
  radiobox: 'fields.radioGroup',
  textarea: 'fields.textArea',
  select: 'fields.selectField',
}
/**
 * The exact names let the type check follow the text keys that are put together as
 * `fields.${content}`.
 */
const contents = ['text', 'email', 'tel', 'number', 'url'] as const

/** What the options of each kind of field are called. */
const optionTexts = {
  checkbox: {
    count: 'fields.numberOfCheckboxes',
    limit: 'settings.check_box_count_limit',
    isDefault: 'fields.isChecked',
    option: 'fields.checkboxNum',
  },
  radiobox: {
    count: 'fields.numberOfRadioButtons',
    limit: 'settings.radio_box_count_limit',
    isDefault: 'fields.isSelected',
    option: 'fields.radioButtonNum',
  },
  select: {
    count: 'fields.numberOfOptions',
    limit: 'settings.select_input_count_limit',
    isDefault: 'fields.isDefault',
    option: 'fields.optionNum',
  },
} as const satisfies Partial<Record<FieldType, Record<string, TextKey>>>

interface FieldDialogProps {
  /**
   * Goes first in the arguments of both server methods.
   */
  kind: CustomFieldKind
  /** Every group, with the fields that it sees. */
  groups: readonly FieldVisibility[]
  /** Left out: a new one. */
  field?: CustomFieldDefinition
  /**
   * This and onClose reach FormDialog through `...dialog`; onClose is called after saving as well.
   */
  opened: boolean
  onClose(): void
}

/** One form for a new field of the company's own and for one that is there. */
export const FieldDialog = observer(function FieldDialog({ kind, groups, field, ...dialog }: FieldDialogProps) {
  // Turns the hidden groups into a status for each group: 1 sees the field, 0 does not. With
  // groups a, b and c and b hidden, a and c get 1 and b gets 0, while `groups_id` names all three.
  const visibilityOf = (hidden: readonly string[]) => ({
    group_data: groups.map(({ _id }) => ({ _id, status: hidden.includes(_id) ? (0 as const) : (1 as const) })),
    groups_id: groups.map(({ _id }) => _id),
  })
  const form = useRecordForm({
    start: typedField(groups, field),
    schema: FieldEntry,
    // Spreading undefined adds nothing, so a new field goes without `_id`; an edit needs it for
    // its arguments.
    means: typed => ({ ...fieldEntry(typed), ...(field && { _id: field._id }) }),
    wrong: {
      name: () => t('settings.bolmenin_adi_yazilmalidir'),
      // Comes up when a field with options has no caption in any shown row: fieldEntry then leaves
      // `options` undefined. OptionRows shows the text at the first row.
      options: () => t('settings.bolmeler_doldurulmalidir'),
    },
    nameField: 'name',
    add: {
      method: 'addCustomField',
      // `hidden` and `options` are taken out of the entry because they travel in another form: the
      // groups as an argument of their own, the options under a key that depends on the type.
      args({ hidden, options, ...entry }) {
        // Select options go under `selects`, those of checkbox and radiobox both under `checkbox`.
        // For input and textarea this is false, and spreading it adds no key.
        const choices = hasOptions(entry.type) && { [entry.type === 'select' ? 'selects' : 'checkbox']: options }
        return [kind, { ...entry, ...choices }, visibilityOf(hidden)]
      },
      done: 'settings.elave_bolme_yaradildi',
    },
    edit: field && {
      method: 'editCustomField',
      // Type and content are left out, as an edit cannot change them. changedOptions compares with
      // the field as it was given and adds two keys, `options` and `removed`.
      args: ({ _id, hidden, options, name, rowCount, multi }) => [
        kind,
        _id,
        { name, rowCount, multi, ...changedOptions(field, options) },
        visibilityOf(hidden),
      ],
      done: 'settings.bolme_redakte_edildi',
    },
    onSaved: dialog.onClose,
  })
  const { typed } = form
  // Takes just the values that change, so that count and options can be set together in one step.
  const change = (changes: Partial<TypedField>) => form.form.setValues(changes)

  // Choosing another type changes nothing but `type`: captions typed for a select are still there
  // after a look at input. The group boxes show who sees the field while the state keeps who does
  // not, so both directions turn the list round, and a group that is not in `hidden` counts as
  // seeing.
  return (
    <FormDialog
      {...dialog}
      id="myModalAdd"
      form={form}
      formClass={field ? 'editCustomFieldForm' : 'addCustomFieldForm'}
      title={t(field ? 'fields.headerOfFieldEdit' : 'fields.headerOfField')}
      saveId="button_add"
      save={t(field ? 'settings.edit' : 'settings.add')}
      isEdit={!!field}
      guardsText
    >
      <LimitedText
        name="inputField"
        label={t('fields.nameInput')}
        placeholder={t('fields.placeholderInput')}
        required
        maxLength={100}
        data-autofocus
        {...form.field('name')}
      />
      {!field && (
        <SelectField
          id="main_select"
          label={t('fields.typeOfField')}
          value={typed.type}
          onChange={type => change({ type })}
          choices={(Object.keys(typeTexts) as FieldType[]).map(type => ({ value: type, label: t(typeTexts[type]) }))}
        />
      )}
      {!field && typed.type === 'input' && (
        <SelectField
          id="inputType"
          label={t('fields.contentOfField')}
          value={typed.content}
          onChange={content => change({ content })}
          choices={contents.map(content => ({ value: content, label: t(`fields.${content}`) }))}
        />
      )}
      {typed.type === 'textarea' && (
        <TextInput
          name="textAreaSize"
          inputMode="numeric"
          label={t('fields.numberOfRows')}
          {...form.field('rowCount')}
        />
      )}
      {typed.type === 'select' && (
        <Switch
          className="multi_select_type_value"
          label={t('fields.multipleSelect')}
          checked={typed.multi}
          onChange={event => change({ multi: event.currentTarget.checked })}
        />
      )}
      {hasOptions(typed.type) && (
        <OptionRows
          typed={typed}
          type={typed.type as keyof typeof optionTexts}
          countId={`${countIds[typed.type as keyof typeof optionTexts]}${field ? 'Edit' : ''}`}
          error={form.form.errors.options}
          onChange={change}
        />
      )}
      <Checkbox.Group
        label={t('fieldShowUserGroup')}
        value={groups.flatMap(({ _id }) => (typed.hidden.includes(_id) ? [] : _id))}
        onChange={seeing => change({ hidden: groups.flatMap(({ _id }) => (seeing.includes(_id) ? [] : _id)) })}
      >
        <div className={styles.groups}>
          {groups.map(({ _id, name }) => (
            <Checkbox key={_id} id={_id} className="access_group" value={_id} label={name} />
          ))}
        </div>
      </Checkbox.Group>
    </FormDialog>
  )
})

/** Styles, tests and outside scripts know the numbers of options by these. */
const countIds = { checkbox: 'checkboxCount', radiobox: 'radioboxCount', select: 'selectInputCount' }

interface OptionRowsProps {
  /**
   * Needed whole: whether a default switches the others off depends on type and multi.
   */
  typed: TypedField
  type: keyof typeof optionTexts
  countId: string
  error: React.ReactNode
  onChange(changes: Partial<TypedField>): void
}

/**
 * Keeps no state of its own. The rows drawn are those of shownOptions, but changes are made to the
 * full list, so captions beyond the count are kept: going from 3 to 2 hides the third row, and 3
 * brings it back.
 */
const OptionRows = ({ typed, type, countId, error, onChange }: OptionRowsProps) => {
  const texts = optionTexts[type]
  // Finds the option by id and leaves the others as they are, those in hidden rows included.
  const rename = (id: string, name: string) =>
    onChange({ options: typed.options.map(option => (option._id === id ? { ...option, name } : option)) })
  // An empty count, as while retyping it, shows one row. A count over the limit shows the error
  // and adds no rows. Turning on a default in a radio group or a single select turns off that of
  // the other options.
  return (
    <div className={styles.options}>
      <TextInput
        id={countId}
        inputMode="numeric"
        label={t(texts.count)}
        placeholder={t('fields.palceholderOfRadioButtons')}
        value={typed.count}
        error={isTooMany(typed.count) && t(texts.limit)}
        onChange={event => onChange(withCount(typed, event.currentTarget.value))}
      />
      <div className={styles.heads} aria-hidden>
        <span>{t('fields.caption')}</span>
        <span>{t(texts.isDefault)}</span>
      </div>
      {shownOptions(typed).map(({ _id, name, type: isDefault = false }, index) => (
        <div key={_id} className={styles.option}>
          <LimitedText
            className={`multi-${type}`}
            aria-label={`${t(texts.option)} ${index + 1}`}
            placeholder={t(texts.option)}
            maxLength={100}
            value={name}
            error={index === 0 && error}
            onChange={event => rename(_id, event.currentTarget.value)}
          />
          <Switch
            className={`multi_switch_${type} ${styles.default}`}
            aria-label={`${t(texts.isDefault)}: ${name || index + 1}`}
            checked={isDefault}
            onChange={event => onChange({ options: withDefault(typed, _id, event.currentTarget.checked) })}
          />
        </div>
      ))}
    </div>
  )
}
