import { ActionIcon, UnstyledButton } from '@mantine/core'
import { IconPencil } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import styles from './EditableName.module.css'

interface EditableNameProps {
  name: string
  canEdit: boolean | undefined
  pencilClass?: string
  pencilId?: string
  /** Takes the place of the name and of what stands below it, until it is saved or given up. */
  form(close: () => void, isForBelow: boolean): ReactNode
  /** Stands below the name, and may open the form as well. */
  children?(edit: (() => void) | undefined): ReactNode
}

/** The name of a record at the head of its card. Who may edit the record changes it in place. */
export const EditableName = observer(function EditableName(props: EditableNameProps) {
  const { name, canEdit, pencilClass = '', pencilId, form, children } = props
  const [edited, setEdited] = useState<'name' | 'below'>()
  const wasEdited = useEver(!!edited)
  if (edited) return <span className={styles.form}>{form(() => setEdited(undefined), edited === 'below')}</span>
  const edit = () => setEdited('name')
  return (
    <>
      {canEdit ? (
        <span className={styles.name}>
          <UnstyledButton className={`edit_info ${styles.text}`} tabIndex={-1} onClick={edit}>
            {name}
          </UnstyledButton>
          <ActionIcon
            id={pencilId}
            className={`edit_info ${pencilClass}`}
            aria-label={t('edit')}
            autoFocus={wasEdited}
            onClick={edit}
          >
            <IconPencil />
          </ActionIcon>
        </span>
      ) : (
        name
      )}
      {children?.(canEdit ? () => setEdited('below') : undefined)}
    </>
  )
})
