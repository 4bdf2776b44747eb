import { ActionIcon } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import type { Dictionary } from 'client/record/fields/choices'
import { withTools } from 'client/record/fields/withTools'
import { AddRowButton } from 'client/ui/AddRowButton'
import { type Choice, SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import styles from './LinkRows.module.css'

interface LinkRowsProps {
  label: TextKey
  prompt: TextKey
  /** The page of such a record is this and its id. */
  path: string
  /** Outside scripts know the elements by these. */
  names: { more: string; select: string; plus: string; remove: string }
  /** Brings them too, for as long as the rows stand. */
  useChoices(): readonly Choice[]
  /** The form for a record that is missing; each row gets a "+" for it. */
  adding?: Dictionary['adding']
  /** Ids; an empty one stands for a row where nothing is chosen yet. */
  value: readonly string[]
  onChange(ids: string[]): void
}

/** Records that go with this one, a row each. */
export const LinkRows = observer(function LinkRows({
  label,
  prompt,
  path,
  names,
  useChoices,
  adding,
  value,
  onChange,
}: LinkRowsProps) {
  const [addingFor, setAddingFor] = useState<number>()
  const [isAdding, setAdding] = useState(false)
  const choices = useChoices()
  const rows = value.length > 0 ? value : ['']
  const { lines, add, addButton } = useRows(rows, onChange)
  const isFree = ({ value }: Choice) => !rows.includes(value)
  return (
    <div>
      <div className={styles.label}>{t(label)}</div>
      <div className={styles.links}>
        {lines.map(({ row: id, isNew, change, remove }, index) => (
          <div key={index} className={styles.link}>
            <SelectField
              className={names.select}
              aria-label={t(label)}
              autoFocus={isNew}
              prompt={{ value: '', label: t(prompt) }}
              choices={choices.filter(choice => choice.value === id || isFree(choice))}
              value={id}
              onChange={change}
              inputContainer={withTools({
                label: t(label),
                onAddNew:
                  adding &&
                  (() => {
                    setAddingFor(index)
                    setAdding(true)
                  }),
                names: { className: names.plus },
                path: id && path + id,
              })}
            />
            {rows.length > 1 && (
              <ActionIcon
                className={names.remove}
                aria-label={`${t('delete')}: ${choices.find(({ value }) => value === id)?.label ?? index + 1}`}
                onClick={remove}
              >
                <IconX />
              </ActionIcon>
            )}
          </div>
        ))}
      </div>
      {!rows.includes('') && (adding || choices.some(isFree)) && (
        <AddRowButton ref={addButton} id={names.more} what={t(label)} onClick={() => add('')} />
      )}
      {addingFor !== undefined &&
        adding?.({ opened: isAdding, onClose: () => setAdding(false), onAdded: id => lines[addingFor]?.change(id) })}
    </div>
  )
})
