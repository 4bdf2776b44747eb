import { Input } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import type { ReactNode } from 'react'
import styles from './OwnerPicker.module.css'
import { type PickedRecord, RecordPicker } from './RecordPicker'

export interface PickedOwner {
  /** Until one is chosen, the first that the person may see. */
  kind?: OwnerKind
  record: PickedRecord | null
}

const texts = {
  contact: { type: 'contact', kind: 'task.contact', name: 'task.contactName' },
  company: { type: 'companies', kind: 'task.company', name: 'task.companyName' },
  deal: { type: 'lead', kind: 'task.lead', name: 'task.leadName' },
  project: { type: 'project', kind: 'task.project', name: 'projectname' },
} as const

interface OwnerPickerProps {
  /** The person is offered those of them that he may see. */
  kinds: readonly OwnerKind[]
  /** The id of the field for the kind; the other is that of the field for the name. */
  typeId: string
  id: string
  /** Left out, it asks for the name of such a record. */
  label?: ReactNode
  suggestionClass?: string
  required?: boolean
  error?: ReactNode
  value: PickedOwner
  onChange(value: PickedOwner & { kind: OwnerKind }): void
}

/** To whom a task belongs: first the kind of record, then which one. */
export const OwnerPicker = observer(function OwnerPicker({
  kinds,
  typeId,
  id,
  label,
  suggestionClass = 'search_li search_li_task_type',
  required,
  error,
  value: { kind, record },
  onChange,
}: OwnerPickerProps) {
  const offered = kinds.filter(each => each === kind || can(recordKinds[each].module, 'show'))
  const chosen = offered.find(each => each === kind) ?? offered[0]
  if (!chosen) return null
  const name = t(texts[chosen].name)
  return (
    <Input.Wrapper label={label ?? name} labelProps={{ htmlFor: id }} required={required}>
      <div className={styles.owner}>
        <SelectField
          id={typeId}
          aria-label={t('task.teinat')}
          choices={offered.map(kind => ({ value: texts[kind].type, label: t(texts[kind].kind) }))}
          value={texts[chosen].type}
          onChange={type => onChange({ kind: offered.find(kind => texts[kind].type === type)!, record: null })}
        />
        <RecordPicker
          key={chosen}
          kind={chosen}
          id={id}
          name={id}
          names={{
            inputClass: 'search_task_name',
            listClass: 'search_ul_li',
            listId: 'companyAddDisplay',
            itemClass: suggestionClass,
          }}
          label={undefined}
          aria-label={name}
          placeholder={name}
          error={error}
          value={record}
          onChange={record => onChange({ kind: chosen, record })}
        />
      </div>
    </Input.Wrapper>
  )
})
