/*
 * Shows the inputs for a CSV import: the file, its date format and, once columns have been read,
 * the person, the group and the target for each column. It holds no state of its own: values come
 * from the form object, and changes go back through its type and choose. The date format is tried
 * on a fixed example while it is being typed, and counts from a trial are shown beside the chosen
 * targets.
 */
import { Input, TextInput } from '@mantine/core'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { Ellipsis } from 'client/ui/Ellipsis'
import { FileInput } from 'client/ui/FileInput'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { readDate } from 'model/platform/dates'
import { fileDates } from 'model/record/fileDates'
import type { ImportColumn } from 'model/record/imports'
import styles from './ImportForm.module.css'
import { freeTargets } from './importTargets'
import type { OpenImportForm } from './useImportForm'

/** Nobody takes its day for the month. */
const exampleDate = readDate('24.12.1990 15:05')!

export const ImportForm = observer(function ImportForm({ form }: { form: OpenImportForm }) {
  // Here type is the function that changes typed values, called with just the ones that differ.
  const { uploads, columns, typed, type } = form
  // Gives nothing for a format that cannot be read. The input then shows an error, unless it is
  // blank; otherwise it shows the example date written in that format.
  const dates = fileDates(typed.dateFormat)
  return (
    <form
      id="importForm"
      className={styles.form}
      // A file is not imported with Enter: nobody takes hundreds of records back.
      onSubmit={event => event.preventDefault()}
    >
      <div className={styles.pair}>
        <Input.Wrapper label={`${t('importableFile')} (.csv)`} labelElement="div" description={t('importExcelHint')}>
          <FileInput
            uploads={uploads}
            accept=".csv"
            label={t('chooseFile')}
            variant="default"
            disabled={form.isStarting}
          />
        </Input.Wrapper>
        <TextInput
          name="dateFormat"
          label={t('dateFormat')}
          placeholder={t('dateFormat')}
          autoComplete="off"
          spellCheck={false}
          description={dates && t('importExample', { value: dates.show(exampleDate) })}
          error={typed.dateFormat.trim() !== '' && !dates && t('dateFormatIsUnclear')}
          value={typed.dateFormat}
          onChange={event => type({ dateFormat: event.currentTarget.value })}
        />
      </div>
      {columns.length > 0 && (
        <>
          <div className={styles.pair}>
            <PersonSelect
              name="importResponsibleUser"
              label={t('company.cavabdeh')}
              value={typed.responsibleUser}
              onChange={responsibleUser => type({ responsibleUser })}
            />
            <GroupSelect name="groupIdImport" value={typed.groupId} onChange={groupId => type({ groupId })} />
          </div>
          <fieldset>
            <legend className={styles.legend}>{t('mapping')}</legend>
            <ul className={styles.columns}>
              {columns.map(column => (
                <ColumnLine key={column.name} column={column} form={form} />
              ))}
            </ul>
          </fieldset>
        </>
      )}
    </form>
  )
})

/** A column of the file, and what it becomes. */
function ColumnLine({ column: { name, value }, form }: { column: ImportColumn; form: OpenImportForm }) {
  // Choices are kept by column name, which therefore has to be distinct within a file. An empty
  // string stands for a column that is not mapped, the same value as the prompt of the select.
  const chosen = form.chosen[name] ?? ''
  // The inner value is that of a target and hides the column's own example value. An unmapped
  // column finds no target, and so has no hint.
  const target = form.targets.find(({ value }) => value === chosen)
  // Undefined until there is a trial, and also when the trial has no count for this target.
  const added = form.trial?.added[chosen]
  // What the file does not name is called so in English alone.
  const title = name.replace(/^Column (\d+)/, (_, number) => t('importColumn', { number }))
  // The translated title is for display alone: a column named "Column 3" is shown with the number
  // 3 in the user's language, but its choice is still stored under "Column 3". The count follows
  // the hint only when it is not 0, so a target with a hint and 12 added shows the hint, a colon
  // and 12, and with 0 just the hint.
  return (
    <li className={styles.pair}>
      <TextInput
        readOnly
        tabIndex={-1}
        variant="filled"
        title={title}
        aria-label={title}
        value={title}
        inputWrapperOrder={['input', 'description']}
        description={value && <Ellipsis>{t('importExample', { value })}</Ellipsis>}
      />
      <SelectField
        aria-label={`${t('mapping')}: ${title}`}
        prompt={{ value: '', label: t('doNotMap') }}
        choices={freeTargets(form.targets, name, form.chosen)}
        value={chosen}
        onChange={target => form.choose(name, target)}
        inputWrapperOrder={['input', 'description']}
        description={target?.hint && added ? `${target.hint}: ${numberText(added)}` : target?.hint}
      />
    </li>
  )
}
