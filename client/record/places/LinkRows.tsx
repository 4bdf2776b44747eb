import { ActionIcon } from '@mantine/core'
import { IconExternalLink, IconX } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { AddRowButton } from 'client/ui/AddRowButton'
import { type Choice, SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'
import styles from './LinkRows.module.css'

interface LinkRowsProps {
  label: TextKey
  prompt: TextKey
  /** The page of such a record is this and its id. */
  path: string
  addId: string
  choices: readonly Choice[]
  /** Ids; an empty one stands for a row where nothing is chosen yet. */
  value: readonly string[]
  onChange(ids: string[]): void
}

/** Records that go with this one, a row each. */
export const LinkRows = observer(function LinkRows({
  label,
  prompt,
  path,
  addId,
  choices,
  value,
  onChange,
}: LinkRowsProps) {
  const rows = value.length > 0 ? value : ['']
  const isFree = ({ value }: Choice) => !rows.includes(value)
  return (
    <div>
      <div className={styles.label}>{t(label)}</div>
      <div className={styles.links}>
        {rows.map((id, place) => (
          <div key={id} className={styles.link}>
            <SelectField
              aria-label={t(label)}
              prompt={{ value: '', label: t(prompt) }}
              choices={choices.filter(choice => choice.value === id || isFree(choice))}
              value={id}
              onChange={chosen => onChange(rows.map((each, at) => (at === place ? chosen : each)))}
            />
            {id && (
              <ActionIcon component={Link} to={path + id} target="_blank" aria-label={t('openInNewTab')}>
                <IconExternalLink size={16} stroke={1.75} />
              </ActionIcon>
            )}
            {rows.length > 1 && (
              <ActionIcon aria-label={t('delete')} onClick={() => onChange(rows.filter(each => each !== id))}>
                <IconX size={16} stroke={1.75} />
              </ActionIcon>
            )}
          </div>
        ))}
      </div>
      {!rows.includes('') && choices.some(isFree) && (
        <AddRowButton id={addId} onClick={() => onChange([...rows, ''])} />
      )}
    </div>
  )
})
