import { ActionIcon } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { AddRowButton } from 'client/ui/AddRowButton'
import { observer } from 'mobx-react-lite'
import { newId } from 'model/platform/ids'
import { useRef, useState } from 'react'
import styles from './ContactPickers.module.css'
import { type PickedRecord, RecordPicker } from './RecordPicker'

export interface PickerRow {
  key: string
  picked: PickedRecord | null
  /** Takes somebody who works elsewhere, too: he moves to this company. */
  mayMove?: boolean
}

export const newPickerRow = (picked: PickedRecord | null = null): PickerRow => ({ key: newId(), picked })

/** Takes over a contact that was just made: into the first empty row, so that it replaces nobody. */
export function pickInto(rows: PickerRow[], picked: PickedRecord): PickerRow[] {
  const empty = rows.find(row => !row.picked)
  return empty ? rows.map(row => (row === empty ? { ...row, picked } : row)) : [...rows, newPickerRow(picked)]
}

const firstNames = { inputClass: 'search_contact_name search_company_name2 inputCheckEmpty' }
const furtherNames = {
  inputClass: 'search_contact_names search_company_name2 inputCheckEmpty',
  listClass: 'search_ul_li',
  itemClass: 'search_li_multi',
}

interface ContactPickersProps {
  rows: PickerRow[]
  /** Several rows may change at once: each change is laid over the latest rows. */
  onChange(change: (rows: PickerRow[]) => PickerRow[]): void
  /** The company, once it is there: its own people may be taken back. */
  companyId?: string
  /** Opens the form for a new contact. */
  onAddNew?(name: string): void
}

/** The people who work for a company. Whoever works for another one already is shown, but cannot be picked. */
export const ContactPickers = observer(function ContactPickers({
  rows,
  onChange,
  companyId,
  onAddNew,
}: ContactPickersProps) {
  const [newKey, setNewKey] = useState<string>()
  const addButton = useRef<HTMLButtonElement>(null)

  function add() {
    const row = newPickerRow()
    setNewKey(row.key)
    onChange(rows => [...rows, row])
  }
  function remove(key: string) {
    onChange(rows => rows.filter(row => row.key !== key))
    addButton.current?.focus()
  }

  return (
    <div className={styles.rows}>
      {rows.map(({ key, picked, mayMove }, index) => {
        const isFirst = index === 0
        return (
          <div key={key} className={styles.row}>
            <RecordPicker
              kind="contact"
              {...(isFirst ? {} : { id: key, 'data-did': key, 'aria-label': `${t('company.contactad')} ${index + 1}` })}
              label={isFirst && t('company.contactad')}
              names={isFirst ? firstNames : furtherNames}
              value={picked}
              onChange={picked => onChange(rows => rows.map(row => (row.key === key ? { ...row, picked } : row)))}
              isTaken={({ _id, connected, company }) =>
                rows.some(row => row.picked?.id === _id) || (!!connected && !mayMove && company !== companyId)
              }
              onAddNew={isFirst ? onAddNew : undefined}
              autoFocus={key === newKey}
            />
            {!isFirst && (
              <ActionIcon
                size="var(--control-medium)"
                {...(mayMove && picked
                  ? { id: picked.id, className: 'removeThisDivContact' }
                  : { className: 'remove_inputCompany', 'data-id': key })}
                aria-label={`${t('delete')} ${picked?.name ?? ''}`}
                onClick={() => remove(key)}
              >
                <IconTrash />
              </ActionIcon>
            )}
          </div>
        )
      })}
      <AddRowButton ref={addButton} what={t('company.contactad')} id="addbuttonCompany" onClick={add} />
    </div>
  )
})
