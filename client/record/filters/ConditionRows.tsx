/*
 * Edits one block of filter conditions, a line for each: which field, whether it must match or
 * must not, and the value. The rows belong to the parent. A line never changes its row but sends a
 * changed copy up through `useRows`, which hands the whole list to `onChange`. The fields on offer
 * come from `conditionFields` for the kind of record, and the field chosen decides which input
 * `ConditionValue` draws.
 */
import { ActionIcon } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { AddRowButton } from 'client/ui/AddRowButton'
import { SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import type { FilterCondition } from 'model/record/filters'
import { type FilteredKind, recordKinds } from 'model/record/recordKinds'
import { ConditionValue } from './ConditionValue'
import { conditionFields } from './conditionFields'
import styles from './FilterEditor.module.css'
import { type ConditionRow, newRow, withField } from './typedConditions'

interface ConditionRowsProps {
  kind: FilteredKind
  /**
   * Names the block in its legend and also tells the add button what it adds.
   */
  title: string
  rows: readonly ConditionRow[]
  onChange(rows: ConditionRow[]): void
  /** The conditions as they were when the editor opened. */
  stored?: readonly FilterCondition[]
  addId: string
}

/** Conditions of which all must hold, or any. */
export function ConditionRows({ kind, title, rows, onChange, stored, addId }: ConditionRowsProps) {
  // `isNew` of a line puts the focus into its field select, and `addButton` gives the hook a hold
  // on the button below the lines.
  const { lines, add, addButton } = useRows(rows, onChange)
  return (
    <fieldset className={styles.block}>
      <legend>{title}</legend>
      {lines.map(({ row, isNew, change, remove }) => (
        <Condition
          key={row._id}
          kind={kind}
          row={row}
          stored={stored?.find(({ _id }) => _id === row._id)}
          isNew={isNew}
          onChange={change}
          onRemove={remove}
        />
      ))}
      <AddRowButton ref={addButton} id={addId} what={title} onClick={() => add(newRow())} />
    </fieldset>
  )
}

const typeNames: Record<FilteredKind, TextKey> = {
  contact: 'menu.contact',
  company: 'menu.company',
  deal: 'menu.lead',
  project: '_project',
}

interface ConditionProps {
  kind: FilteredKind
  row: ConditionRow
  /**
   * Found by the row's `_id`, so it is undefined for a line added since. `withField` gets it
   * whenever another field is chosen.
   */
  stored?: FilterCondition
  isNew: boolean
  onChange(row: ConditionRow): void
  onRemove(): void
}

/**
 * Keeps no state: field, condition and value are all read from `row`, and each control sends a
 * copy with its own part replaced.
 */
const Condition = observer(function Condition({ kind, row, stored, isNew, onChange, onRemove }: ConditionProps) {
  const { _id, condition, queryValue = '' } = row
  const fields = conditionFields(kind)
  // Undefined while no field is chosen, and also when the row names one that this kind does not
  // offer. The line then has no input for a value but can still be given another field or removed.
  const field = fields.find(({ key }) => key === row.field)
  // Decides only the wording. A `year` or `choice` field reads "equal" and "not equal"; `text`, or
  // a line without a field, reads "included" and "not included". The stored condition is
  // `included` or `notIncluded` either way.
  const isOneValue = field && !['text', 'tags', 'ticks', 'several'].includes(field.value.as)
  // Choosing the prompt passes the empty text, which normally matches no key, so `withField` must
  // take undefined as well. The input below has the field's key as its own, so another field
  // mounts a fresh input and nothing half typed is carried over.
  const find = (wanted: string) => fields.find(({ key }) => key === wanted)
  return (
    <div className={styles.condition}>
      <span id={`${_id}_mainType`} className={styles.type}>
        {t(typeNames[kind])}
      </span>
      <SelectField
        id={`${_id}_field`}
        autoFocus={isNew}
        aria-label={t('settings.field')}
        prompt={{ value: '', label: t('chooseOne') }}
        choices={fields.map(({ key, label }) => ({ value: key, label }))}
        nameOfMissing={t('notAvailable')}
        value={row.field ?? ''}
        onChange={key => onChange(withField(row, recordKinds[kind].filterType, find(key), stored))}
      />
      <SelectField
        id={`${_id}_condition`}
        aria-label={t('search.condition')}
        choices={[
          { value: 'included', label: t(isOneValue ? 'equalContent' : 'includedContent') },
          { value: 'notIncluded', label: t(isOneValue ? 'notEqualContent' : 'notIncludedContent') },
        ]}
        value={condition}
        onChange={changed => onChange({ ...row, condition: changed })}
      />
      <div className={styles.value}>
        {field && (
          <ConditionValue
            key={field.key}
            id={_id}
            field={field}
            value={queryValue}
            onChange={changed => onChange({ ...row, queryValue: changed })}
          />
        )}
      </div>
      <ActionIcon
        size="var(--control-medium)"
        aria-label={`${t('delete')} ${field?.label ?? ''}`}
        title={t('delete')}
        onClick={onRemove}
      >
        <IconTrash />
      </ActionIcon>
    </div>
  )
})
